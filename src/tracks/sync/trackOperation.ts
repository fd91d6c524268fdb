import type { RecordWrite } from '../../store/writeRecords'
import { uniqueMicroseconds } from '../../sync/operationQueue'
import { noteOf, putNote } from '../../sync/syncNotes'

/** Under what a backup notes that a track has not arrived. */
export const subjectOf = (sessionId: string) => `track_session ${sessionId}`

const sentNote = (sessionId: string) => `track_sent ${sessionId}`

/** The changes of a track that went out since the server last took one; it may have taken any of them. */
export const sentChanges = (sessionId: string) => noteOf(sentNote(sessionId))?.split(' ') ?? []

export const putSentChanges = (write: RecordWrite, sessionId: string, opIds: string[]) =>
  putNote(write, sentNote(sessionId), [...new Set(opIds)].join(' '))

export const trackOpId = (opType: string, sessionId: string, suffix = '') =>
  `track_op_${opType}_${sessionId}${suffix && `_${suffix}`}_${uniqueMicroseconds()}`
