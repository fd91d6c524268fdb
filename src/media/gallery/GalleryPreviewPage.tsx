/*
 * Pages through the list that the gallery's grid had when this page opened, with photos as redrawn
 * pictures and videos in a player. Turning a page moves the title, badge and dots, and near the
 * end it asks the same PagedList for more. The selection is the model's own, so what is chosen
 * here is chosen in the grid as well.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { PageHeaderBar } from '../../common/controls/PageHeaderBar'
import { pause } from '../../common/pause'
import viewer from '../viewer/ImagePreviewPage.module.css'
import { PicturePager } from '../viewer/PicturePager'
import { VideoPlayer } from '../viewer/VideoPlayer'
import { ViewedPicture } from '../viewer/ViewedPicture'
import { dotsAround } from './dotsAround'
import styles from './GalleryPreviewPage.module.css'
import type { PhotoGalleryModel } from './PhotoGalleryModel'
import { isVideo } from './PhotoSelection'
import { SelectionBadge } from './SelectionBadge'

interface Props {
  model: PhotoGalleryModel
  index: number
}

/** Pages through an album's photos full screen; each can be chosen here, too. A tap hides all but the photo. */
export const GalleryPreviewPage = observer(({ model, index: opened }: Props) => {
  // Behind this page the grid may load its list anew.
  const [{ list, total }] = useState(() => ({ list: model.photos!, total: model.album?.count ?? 0 }))
  // Follows the pager, which itself is given only `opened` as its index.
  const [index, setIndex] = useState(opened)
  const [bare, setBare] = useState(false)
  const photos = list.items
  // Undefined if the list has no item at this index; the badge is left out then.
  const photo = photos[index]
  const turn = (page: number) => {
    setIndex(page)
    // With 80 photos loaded, page 75 asks for nothing (75 + 5 = 80), while page 76 does, with
    // three photos still to come after it.
    if (page + 5 > photos.length) void list.next()
  }
  /** Neighbours begin a little later, so that the photo in view is ready first. */
  const load = async (page: number, signal: AbortSignal) => {
    // The page in view waits 0 ms, its neighbours 40 and those beyond them 80.
    await pause(40 * Math.abs(page - index))
    // A load that was given up during the pause ends here, before the library is asked for the
    // file.
    signal.throwIfAborted()
    return model.viewable(photos[page]!, signal)
  }
  // While more can be loaded, the title counts with the album's total, since the loaded photos are
  // only a part; after that, with the photos that really came.
  return (
    <div className={viewer.page}>
      {!bare && (
        <PageHeaderBar
          title={`${index + 1} / ${list.more ? total : photos.length}`}
          className={viewer.bar}
          actions={
            photo && <SelectionBadge selection={model.selection} photo={photo} className={styles.badge} />
          }
        />
      )}
      <PicturePager count={photos.length} index={opened} onTurned={turn} onTap={() => setBare(!bare)}>
        {page =>
          isVideo(photos[page]!) ? (
            <VideoPlayer
              load={() => model.library.file(photos[page]!)}
              playing={page === index}
              bare={bare}
            />
          ) : (
            <ViewedPicture load={signal => load(page, signal)} />
          )
        }
      </PicturePager>
      {!bare && photos.length > 3 && (
        <div className={styles.dots}>
          {dotsAround(index, photos.length).map(page => (
            <i key={page} className={page === index ? styles.present : ''} />
          ))}
        </div>
      )}
    </div>
  )
})
