import type { CameraNotes } from '../../platform/pictures/cameraNotes'

export interface Album {
  id: string
  name: string
  count: number
}

export interface LibraryPhoto extends CameraNotes {
  id: string
  name: string
  /** Pixels, of the photo as it is seen: upright. */
  width: number
  height: number
  /** Of a video; missing for a picture. */
  seconds?: number
}

/** `limited`: the user has chosen which photos this app may see. */
export type LibraryAccess = 'granted' | 'limited' | 'denied'

export const photosOfPage = 80

/** The phone's photos. */
export interface PhotoLibrary {
  /** Whether the system's settings can show the app every photo. */
  readonly settingsGiveAll: boolean
  access(): Promise<LibraryAccess>
  /** Shows the system's question, where it still has one. */
  askAccess(): Promise<LibraryAccess>
  /** The one with all photos comes first; none when there are no photos. */
  albums(): Promise<Album[]>
  /** The newest first; pages are counted from 1. */
  photos(albumId: string, page: number, withVideos?: boolean): Promise<LibraryPhoto[]>
  /** An address for an `img`, of a picture about as large as asked. */
  thumbnail(photo: LibraryPhoto, side: number): Promise<string>
  file(photo: LibraryPhoto): Promise<Blob>
  /** The same as a JPEG, for formats that the web view cannot read. */
  readable(photo: LibraryPhoto): Promise<Blob>
  /** Lets the user add to the photos that this app may see; false when only the settings can do so. */
  chooseMore(withVideos?: boolean): Promise<boolean>
  /** False when there are none. */
  openSettings(): Promise<boolean>
  /** Fails when the picture was not kept. */
  save(picture: File): Promise<void>
}

/** The album that holds every photo. */
export const allPhotos = 'all'
