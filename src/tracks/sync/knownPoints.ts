import { wholeNumber } from '../../base/readers'
import { noteOf } from '../../sync/syncNotes'

/** Names the notes of how many of a track's points the server has, and how many this phone: neither is asked again. */
export const pointsThere = (sessionId: string) => `track_points_there ${sessionId}`
export const pointsHere = (sessionId: string) => `track_points_here ${sessionId}`

export const pointsIn = (note: string) => wholeNumber(noteOf(note)) ?? 0
