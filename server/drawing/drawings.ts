/** Each painter loads only what it has to draw: all of it together takes seconds, and memory for the whole world. */
const lazily =
  <Details extends unknown[], Drawn>(load: () => Promise<(...details: Details) => Drawn>) =>
  async (...details: Details) =>
    (await load())(...details)

/** What takes too long, or too much memory, for the process that answers. */
export const drawings = {
  albumLook: lazily(async () => (await import('../fish/photoLook')).albumLook),
  avatar: lazily(async () => (await import('../samples/avatars')).drawAvatar),
  catch: lazily(async () => (await import('../samples/catches/drawCatch')).drawCatch),
  clouds: lazily(async () => (await import('../world/sky/cloudPicture')).cloudPicture),
  mark: lazily(async () => (await import('../pictures/marks')).drawMark),
  namedPictures: lazily(async () => (await import('../pictures/namedPictures')).namedPicturesIn),
  photo: lazily(async () => (await import('../samples/album/drawPhoto')).drawPhoto),
  photoLook: lazily(async () => (await import('../fish/photoLook')).photoLook),
  place: lazily(async () => (await import('../world/places/drawPlace')).drawPlace),
  redrawn: lazily(async () => (await import('../pictures/redrawn')).redrawn),
  species: lazily(async () => (await import('../world/fish/pictures/fishPicture')).drawSpecies),
  tile: lazily(async () => (await import('../tiles/drawTile')).drawTile),
}
export type Drawings = typeof drawings
