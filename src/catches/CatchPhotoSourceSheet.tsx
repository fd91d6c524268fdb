/*
 * Offers the ways in which a catch can begin, below two examples of a bad and a good photo.
 * Nothing is started here: a button hands its `CatchWay` to `close`, and running it is left to
 * whoever called the sheet. `UnsentCatches` gets the same `close`, so choosing there ends the
 * sheet in the same manner.
 */
import { Camera, Check, Image, Images, type LucideIcon, X } from 'lucide-react'
import { useEffect } from 'react'
import { PhotoStrip } from '../common/art/PhotoStrip'
import { PictureOr } from '../common/controls/PictureOr'
import type { SheetProps } from '../common/popups/CalledSheet'
import styles from './CatchPhotoSourceSheet.module.css'
import type { CatchWay } from './catchWay'
import { learnChoice } from './drafts/choosePlace'
import { chooseCatchPhoto, photographCatch, recordSeveral } from './publish/newCatch'
import right from './publish/pictures/clear-fish.svg'
import wrong from './publish/pictures/unclear-fish.svg'
import { UnsentCatches } from './publish/UnsentCatches'

/**
 * The buttons appear in this order, and the titles serve as their React keys, so no two may be
 * alike.
 */
const sources: { title: string; icon: LucideIcon; way: CatchWay }[] = [
  { title: '拍照', icon: Camera, way: photographCatch },
  { title: '从手机相册选择', icon: Image, way: chooseCatchPhoto },
  { title: '批量选择', icon: Images, way: recordSeveral },
]

/** With this every catch begins. Closes with the way that the user chose. */
export function CatchPhotoSourceSheet({ close }: SheetProps<CatchWay>) {
  // Handed over as the effect itself, with no dependencies: it runs once the sheet is on the page,
  // not again when it redraws. A function that it returned would be taken by React as the cleanup.
  useEffect(learnChoice, [])
  return (
    <>
      <UnsentCatches onChoose={close} />
      <h2 className={styles.title}>优质渔获示例</h2>
      <PhotoStrip />
      <div className={styles.examples}>
        <Example
          title="错误："
          picture={wrong}
          sign={<X className={styles.wrong} />}
          points={['鱼体模糊', '背景杂乱', '构图欠佳']}
        />
        <Example
          title="正确："
          picture={right}
          sign={<Check className={styles.right} />}
          points={['鱼体侧拍、清晰无遮挡', '场景丰富、有参照物', '拍摄角度合理', '只拍摄一条鱼']}
        />
      </div>
      <div className={styles.sources}>
        {sources.map(({ title, icon: Icon, way }) => (
          <button key={title} type="button" onClick={() => close(way)}>
            <Icon />
            {title}
          </button>
        ))}
      </div>
    </>
  )
}

interface ExampleProps {
  title: string
  picture: string
  /**
   * Drawn anew before each of the points, not once for the example.
   */
  sign: React.ReactNode
  /**
   * Each text is also its key, so an example must not say the same point twice.
   */
  points: string[]
}

const Example = ({ title, picture, sign, points }: ExampleProps) => (
  <figure>
    <figcaption>{title}</figcaption>
    <PictureOr className={styles.picture} address={picture} fallback={<div className={styles.picture} />} />
    <ul>
      {points.map(point => (
        <li key={point}>
          {sign}
          {point}
        </li>
      ))}
    </ul>
  </figure>
)
