/*
 * Shows a row of pictures one at a time, with the present position in the title. The page holds
 * that position: the pager starts from it and reports each turn back. Each page's picture comes
 * from `wholePicture`, which downloads only what is not on the phone already.
 */
import { useState } from 'react'
import { clamp } from '../../base/numbers'
import { PageHeaderBar } from '../../common/controls/PageHeaderBar'
import { absoluteImageUrl } from '../../common/imageUrl'
import { isOnPhone, type Picture } from '../picture'
import { downloadPicture } from './downloadPicture'
import styles from './ImagePreviewPage.module.css'
import { PicturePager } from './PicturePager'
import { ViewedPicture } from './ViewedPicture'

interface Props {
  pictures: readonly Picture[]
  initialIndex: number
}

export function ImagePreviewPage({ pictures, initialIndex }: Props) {
  // Counts from 0 and is kept within the row: 9 of 5 pictures becomes 4, titled "5 / 5".
  const [index, setIndex] = useState(clamp(initialIndex, 0, pictures.length - 1))
  return (
    <div className={styles.page}>
      <PageHeaderBar title={`${index + 1} / ${pictures.length}`} className={styles.bar} />
      <PicturePager count={pictures.length} index={index} onTurned={setIndex}>
        {page => <ViewedPicture load={(...progress) => wholePicture(pictures[page]!, ...progress)} />}
      </PicturePager>
    </div>
  )
}

/**
 * A picture on the phone comes back at once, without using the signal or telling any progress.
 */
const wholePicture = async (picture: Picture, signal: AbortSignal, onPart: (part: number) => void) =>
  isOnPhone(picture) ? picture : downloadPicture(absoluteImageUrl(picture), signal, onPart)
