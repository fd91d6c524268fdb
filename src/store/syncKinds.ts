/**
 * The kinds of records that travel between a user's phones. Phone and server read this: under which key a record
 * travels, and what holds when two phones have changed it: both, by their fields, or the later one as a whole.
 */
export const syncKinds = {
  map_object: { payload: 'objectPayload', merge: 'fields' },
  map_folder: { payload: 'folderPayload', merge: 'newest' },
  map_tag: { payload: 'tagPayload', merge: 'newest' },
  track_session: { payload: 'sessionPayload', merge: 'fields' },
} as const

export type SyncKind = keyof typeof syncKinds
export type PayloadKey = (typeof syncKinds)[SyncKind]['payload']
/** Those that are merged in this way. */
export type MergedBy<Merge> = {
  [Kind in SyncKind]: (typeof syncKinds)[Kind]['merge'] extends Merge ? Kind : never
}[SyncKind]
