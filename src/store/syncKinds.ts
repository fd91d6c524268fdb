/**
 * The kinds of records that travel between a user's phones. Phone and server read this: under which key a record
 * travels, and what holds when two phones have changed it: both, by their fields, or the later one as a whole. A
 * kind with photos names the field that lists them.
 */
export const syncKinds = {
  map_object: { payload: 'objectPayload', merge: 'fields', photos: 'attachments' },
  map_folder: { payload: 'folderPayload', merge: 'newest' },
  map_tag: { payload: 'tagPayload', merge: 'newest' },
  track_session: { payload: 'sessionPayload', merge: 'fields' },
} as const

type Kinds = typeof syncKinds
export type SyncKind = keyof Kinds
export type PayloadKey = Kinds[SyncKind]['payload']
type KindsLike<Row> = { [Kind in SyncKind]: Kinds[Kind] extends Row ? Kind : never }[SyncKind]
/** Those that are merged in this way. */
export type MergedBy<Merge> = KindsLike<{ merge: Merge }>
export type KindWithPhotos = KindsLike<{ photos: string }>

/** What a record must have for its kind to name it. */
export type WithPhotos<Kind extends SyncKind> = Kinds[Kind] extends { photos: infer Field extends string }
  ? Record<Field, string[]>
  : object

export const photosField = (kind: SyncKind) => (syncKinds[kind] as { photos?: string }).photos
