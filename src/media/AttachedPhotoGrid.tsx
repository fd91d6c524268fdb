import { ImagePlus, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { askQuestion } from '../common/popups/dialogs'
import styles from './AttachedPhotoGrid.module.css'
import type { AttachedPhotos } from './AttachedPhotos'
import { PictureTile } from './PictureTile'
import { openImageViewer } from './pages'

interface Props {
  photos: AttachedPhotos
  /** Asked before a photo is taken off. */
  question?: { title: string; content: string }
}

/** The photos of a form, with a way to look at each, to take it off and to add more. */
export const AttachedPhotoGrid = observer(({ photos, question }: Props) => {
  const { preparing } = photos
  const remove = async (index: number) => {
    if (!question || (await askQuestion(question))) photos.remove(index)
  }
  return (
    <div className={styles.grid}>
      <Photos photos={photos} remove={remove} />
      {photos.room > 0 && (
        <button type="button" className={styles.add} disabled={photos.adding.busy} onClick={photos.add}>
          {preparing ? <span className={styles.spinner} /> : <ImagePlus strokeWidth={1.6} />}
          {preparing ? '处理中...' : '添加图片'}
        </button>
      )}
    </div>
  )
})

/** The same in one low row, for a form that adds photos by a button of its own. */
export const AttachedPhotoRow = observer(({ photos }: { photos: AttachedPhotos }) => (
  <div className={styles.row}>
    <Photos photos={photos} remove={photos.remove} />
  </div>
))

const Photos = observer(({ photos, remove }: { photos: AttachedPhotos; remove: (index: number) => void }) => {
  const { pictures } = photos
  return pictures.map((picture, index) => (
    <div key={photos.keyOf(index)} className={styles.cell}>
      <PictureTile picture={picture} onClick={() => openImageViewer(pictures, index)} />
      <button type="button" className={styles.remove} aria-label="移除图片" onClick={() => remove(index)}>
        <X />
      </button>
    </div>
  ))
})
