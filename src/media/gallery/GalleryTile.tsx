/*
 * Draws one tile of the gallery: the thumbnail, marks for a known place and a video's length, and
 * the badge that selects it. The badge is a sibling of the picture button, so a tap on it does not
 * also open the photo. As an observer, the tile redraws when its number in the selection changes.
 */
import { MapPin, Video } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { Photo } from '../../common/controls/PhotoTile'
import type { LibraryPhoto } from '../photos/PhotoLibrary'
import { videoTime } from '../viewer/videoTime'
import styles from './GalleryTile.module.css'
import type { PhotoGalleryModel } from './PhotoGalleryModel'
import { SelectionBadge } from './SelectionBadge'
import { useThumbnail } from './useThumbnail'

/** Sharp enough for a quarter of any phone's width. */
const thumbnailSide = 300

interface Props {
  model: PhotoGalleryModel
  photo: LibraryPhoto
  onOpen: () => void
}

export const GalleryTile = observer(({ model: { library, selection }, photo, onOpen }: Props) => {
  // Until there is an address, the button stands without a picture but can already be tapped.
  const { tile, address } = useThumbnail(library, photo, thumbnailSide)
  // The veil relies on numbers that count from 1, as 0 would count as not chosen. The length is
  // compared with undefined, so a video of 0 seconds still gets its mark.
  return (
    <div className={styles.tile} ref={tile}>
      <button type="button" className={styles.picture} aria-label={`查看 ${photo.name}`} onClick={onOpen}>
        {address !== undefined && <Photo address={address} />}
        {selection.numberOf(photo) && <span className={styles.veil} />}
        <span className={styles.marks}>
          {photo.position && (
            <span>
              <MapPin aria-label="有位置信息" />
            </span>
          )}
          {photo.seconds !== undefined && (
            <span>
              <Video />
              {videoTime(photo.seconds)}
            </span>
          )}
        </span>
      </button>
      <SelectionBadge selection={selection} photo={photo} className={styles.badge} />
    </div>
  )
})
