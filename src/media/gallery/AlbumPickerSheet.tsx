/*
 * Lists the albums in a bottom sheet, marks the current one and hands a tapped one to onChosen
 * before the sheet closes. Each row finds its own cover in two steps: it asks the library for the
 * album's first photo, then useThumbnail for that photo's address.
 */
import { Check } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Photo } from '../../common/controls/PhotoTile'
import { BottomSheet } from '../../common/popups/BottomSheet'
import type { Album, LibraryPhoto, PhotoLibrary } from '../photos/PhotoLibrary'
import styles from './AlbumPickerSheet.module.css'
import { albumDisplayName } from './albumDisplayName'
import { useThumbnail } from './useThumbnail'

interface Props {
  visible: boolean
  onClose: () => void
  library: PhotoLibrary
  albums: readonly Album[]
  current?: Album
  onChosen: (album: Album) => void
}

/**
 * `sheet` is what remains of the props, `visible` and `onClose`; a prop added to Props also goes
 * on to BottomSheet unless it is taken out here.
 */
export const AlbumPickerSheet = ({ albums, current, onChosen, library, ...sheet }: Props) => (
  <BottomSheet title="选择相册" {...sheet}>
    {albums.map(album => (
      <button
        key={album.id}
        type="button"
        className={`${styles.album} ${album.id === current?.id ? styles.current : ''}`}
        aria-pressed={album.id === current?.id}
        onClick={() => {
          onChosen(album)
          sheet.onClose()
        }}
      >
        <Cover library={library} album={album} />
        <span className={styles.texts}>
          {albumDisplayName(album.name)}
          <small>{album.count}</small>
        </span>
        {album.id === current?.id && <Check />}
      </button>
    ))}
  </BottomSheet>
)

/** The album's newest photo. */
function Cover({ library, album }: { library: PhotoLibrary; album: Album }) {
  const [photo, setPhoto] = useState<LibraryPhoto>()
  useEffect(() => {
    // Belongs to one run of the effect. If the album changes or the row goes away before the
    // answer comes, the late photo is dropped instead of replacing a newer one.
    let current = true
    // An empty album gives undefined as its newest photo; a failed request changes nothing.
    library.photos(album.id, 1).then(
      ([newest]) => current && setPhoto(newest),
      () => undefined,
    )
    return () => {
      current = false
    }
  }, [library, album])
  const { tile, address } = useThumbnail(library, photo, 200)
  return (
    <span className={styles.cover} ref={tile}>
      <Photo address={address ?? ''} />
    </span>
  )
}
