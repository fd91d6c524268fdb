import { uniqueMicroseconds } from '../../objects/sync/operationQueue'

/** Under what a backup notes that a track has not arrived. */
export const subjectOf = (sessionId: string) => `track_session ${sessionId}`

/** Names the note of the change of a track that went out last. */
export const lastSent = (sessionId: string) => `track_sent ${sessionId}`

export const trackOpId = (opType: string, sessionId: string, suffix = '') =>
  `track_op_${opType}_${sessionId}${suffix && `_${suffix}`}_${uniqueMicroseconds()}`
