import { page } from '../navigation/page'

/** Replays a track that lies on the phone. */
export const trackPlaybackPage = page<{ sessionId: string }>(() =>
  import('./playback/TrackPlaybackPage').then(file => file.TrackPlaybackPage),
)

/** Closes with whether the user wants to record. */
export const recordingPermissionGuidePage = page(() =>
  import('./recording/RecordingPermissionGuidePage').then(m => m.RecordingPermissionGuidePage),
).returns<boolean>()
