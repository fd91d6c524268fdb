import { wholeNumber } from '../../base/readers'
import { noteOf } from '../../sync/syncNotes'

/** Names the notes of how many of a track's points the server has, and how many this phone: neither is asked again. */
export const pointsThere = (sessionId: string) => `track_points_there ${sessionId}`
export const pointsHere = (sessionId: string) => `track_points_here ${sessionId}`

/** Names the note of the first point that has changed since a backup began to send the track. */
export const pointsChanged = (sessionId: string) => `track_points_changed ${sessionId}`

export const pointsIn = (note: string) => wholeNumber(noteOf(note)) ?? 0

/** Of so many points that the server has, those that haven't changed since. */
export const unchangedOf = (sessionId: string, there: number) =>
  Math.min(there, (pointsIn(pointsChanged(sessionId)) || Number.POSITIVE_INFINITY) - 1)
