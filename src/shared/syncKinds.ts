interface Way {
  /** Under which key a record travels. */
  payload: `${string}Payload`
  /** The field that lists its photos. */
  photos?: string
  /** Fields of which two phones may each change a part, such as the colour and the icon of a look. Photos are one. */
  inParts?: readonly string[]
  /** It travels without `syncMeta`; who sends no times of edits tells its states apart by `updatedAt` alone. */
  isPlain?: true
}

/** The kinds of records that travel between a user's phones. Phone and server read this. */
export const syncKinds = {
  map_object: { payload: 'objectPayload', photos: 'attachments', inParts: ['style', 'tagIds'] },
  map_folder: { payload: 'folderPayload', isPlain: true },
  map_tag: { payload: 'tagPayload', isPlain: true },
  track_session: { payload: 'sessionPayload' },
} as const satisfies Record<string, Way>

type Kinds = typeof syncKinds
export type SyncKind = keyof Kinds
export type PayloadKey = Kinds[SyncKind]['payload']
export type KindWithPhotos = {
  [Kind in SyncKind]: Kinds[Kind] extends { photos: string } ? Kind : never
}[SyncKind]

/** What a record must have for its kind to name it. */
export type WithPhotos<Kind extends SyncKind> = Kinds[Kind] extends { photos: infer Field extends string }
  ? Record<Field, string[]>
  : object

const wayOf = (kind: SyncKind): Way => syncKinds[kind]

export const photosField = (kind: SyncKind) => wayOf(kind).photos
export const isPlain = (kind: SyncKind) => wayOf(kind).isPlain ?? false
export const fieldsInParts = (kind: SyncKind) => [wayOf(kind).inParts ?? [], photosField(kind) ?? []].flat()
