import { Ruler, Scale } from 'lucide-react'
import type { ReactNode } from 'react'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { PhotoCarousel } from '../../waters/PhotoCarousel'
import styles from './CatchPhotos.module.css'
import type { CatchDetail } from './catchDetail'

/** The photos over the full width, with what was recognised on them. */
export const CatchPhotos = ({ shown }: { shown: CatchDetail }) => (
  <div className={styles.photos}>
    <PhotoCarousel
      className={styles.whole}
      photos={shown.photos ?? []}
      counter={(count, index) => (
        <span className={styles.counter}>
          {index + 1}/{count}
        </span>
      )}
    />
    {shown.released && <span className={styles.released}>已放流</span>}
    <Recognition shown={shown} />
  </div>
)

function Recognition({ shown: { fishName, fishImage, fishLength, fishWeight } }: { shown: CatchDetail }) {
  if (!fishName && !fishLength && !fishWeight) return null
  return (
    <div className={styles.recognition}>
      <div className={styles.chips}>
        {fishName && (
          <Chip icon={fishImage && <img className={styles.fish} src={thumbnailUrl200(fishImage)} alt="" />}>
            {fishName}
          </Chip>
        )}
        {fishLength && <Chip icon={<Ruler />}>{fishLength}cm</Chip>}
        {fishWeight && <Chip icon={<Scale />}>{fishWeight}kg</Chip>}
      </div>
      <small>* AI识别结果</small>
    </div>
  )
}

const Chip = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <span className={styles.chip}>
    {icon}
    {children}
  </span>
)
