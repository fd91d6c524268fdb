import { page } from '../navigation/page'

/** Replays a track that lies on the phone. */
export const trackPlaybackPage = page<{ sessionId: string }>(() =>
  import('./playback/TrackPlaybackPage').then(file => file.TrackPlaybackPage),
)
