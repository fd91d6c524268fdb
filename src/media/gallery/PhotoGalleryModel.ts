import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { PagedList } from '../../common/loading/PagedList'
import type { PageLife } from '../../common/PageLife'
import { requestPermissionWithNotice } from '../../common/popups/permissionNotice'
import { showToast } from '../../common/popups/toast'
import { onAppState } from '../../platform/appState'
import { isUsable, type PermissionStatus, permissionStatus } from '../../platform/permissions'
import { type PhotoInfo, photoInHand, redrawn, tellUnreadable, videoInHand } from '../photoInfo'
import { type Album, type LibraryPhoto, type PhotoLibrary, photosOfPage } from '../photos/PhotoLibrary'
import { isVideo, PhotoSelection } from './PhotoSelection'

export interface GalleryChoice {
  most: number
  withVideos?: boolean
}

export class PhotoGalleryModel {
  /** Missing until the user has answered. */
  access?: PermissionStatus
  readonly albums: LoadState<Album[]>
  album?: Album
  photos?: PagedList<LibraryPhoto>
  readonly selection: PhotoSelection
  readonly adding = new OneAtATime()
  /** How many of the chosen photos are in hand, once the choice is done. */
  preparedCount?: number
  private inSettings = false
  private readonly withVideos: boolean

  constructor(
    private readonly life: PageLife,
    readonly library: PhotoLibrary,
    { most, withVideos = false }: GalleryChoice,
  ) {
    this.withVideos = withVideos
    this.selection = new PhotoSelection(most)
    this.albums = new LoadState(life, () => this.open())
    makeModel<this, 'inSettings' | 'withVideos'>(this, {
      withVideos: false,
      library: false,
      inSettings: false,
      album: observableRef,
      photos: observableRef,
    })
    life.onEnd(onAppState(inFront => inFront && this.lookAfterSettings()))
  }

  show(album: Album) {
    if (album.id === this.album?.id && this.photos) return
    this.album = album
    this.photos = new PagedList(this.life, async page => {
      const items = await this.library.photos(album.id, page, this.withVideos)
      return { items, pages: items.length < photosOfPage ? page : page + 1, total: album.count }
    })
  }

  /** Lets the app see more photos. On some phones only the system settings can do that, which open then. */
  async chooseMore() {
    await this.adding.run(async () => {
      if (await this.library.chooseMore(this.withVideos).catch(() => false)) return this.reload()
      await this.openSettings('请在系统设置中选择"允许访问更多照片"')
    })
  }

  async openSettings(advice?: string) {
    this.inSettings = true
    if (!(await this.library.openSettings().catch(() => false))) return showToast('无法打开系统设置')
    if (advice) showToast(advice)
    // The phone that a browser plays has changed them already.
    if (isUsable(await permissionStatus('photos'))) await this.lookAfterSettings()
  }

  /**
   * Takes the chosen photos in hand, one after the other; meanwhile the user may still change his choice. What can't be
   * read is named and holds up no other.
   */
  async finish() {
    if (this.preparedCount !== undefined) return
    const inHand = new Map<string, PhotoInfo | undefined>()
    const chosen = () => this.selection.photos
    const prepared = () => chosen().flatMap(({ id }) => inHand.get(id) ?? [])
    const next = () => chosen().find(({ id }) => !inHand.has(id))
    for (let photo = next(); photo; photo = next()) {
      this.tellPrepared(prepared().length)
      inHand.set(photo.id, await this.inHand(photo).catch(() => undefined))
      if (!this.life.open) return
    }
    const photos = prepared()
    const unreadable = chosen().filter(({ id }) => !inHand.get(id))
    if (unreadable.length > 0) tellUnreadable(unreadable.map(({ name }) => name))
    if (photos.length > 0) return this.life.close(photos)
    for (const photo of unreadable) this.selection.toggle(photo)
    this.tellPrepared(undefined)
  }

  private tellPrepared(count: number | undefined) {
    this.preparedCount = count
  }

  /** A photo for the full screen, made smaller: several as a camera stores them would fill the memory. */
  async viewable(photo: LibraryPhoto, signal: AbortSignal): Promise<Blob> {
    return redrawn(await this.library.file(photo), () => this.library.readable(photo), signal)
  }

  private async inHand(photo: LibraryPhoto): Promise<PhotoInfo> {
    const { name, takenAt, position } = photo
    if (isVideo(photo)) return videoInHand(await this.library.file(photo), photo)
    const readable = () => this.library.readable(photo)
    return photoInHand(await this.library.file(photo), { name, takenAt, position, readable })
  }

  private async open(): Promise<Album[]> {
    const access = await requestPermissionWithNotice('photos')
    const albums = isUsable(access) ? await this.library.albums() : []
    runInAction(() => {
      this.access = access
      // What has been added stands first in the album of all photos.
      this.photos = undefined
      if (albums[0]) this.show(albums[0])
    })
    return albums
  }

  private async lookAfterSettings() {
    if (!this.inSettings) return
    this.inSettings = false
    await this.reload()
  }

  private readonly reload = () => this.albums.reload()
}
