/*
 * Shows the photos in a carousel, with a mark for a released fish and chips for its species,
 * length and weight laid out beside them. The chips come from the catch's own fields, and tapping
 * the species opens its page in the fish dictionary.
 */
import { ChevronRight, Ruler, Scale } from 'lucide-react'
import type { ReactNode } from 'react'
import { estimateMark } from '../../caught/catchSummary'
import { PictureOr } from '../../common/controls/PictureOr'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { thumbnailUrl200, uncutUrl500 } from '../../common/imageUrl'
import { openFishDictionaryPage } from '../../fish/pages'
import { PhotoCarousel } from '../../media/PhotoCarousel'
import styles from './CatchPhotos.module.css'
import type { CatchDetail } from './catchDetail'

/** The photos over the full width, with the fish that they show. */
export const CatchPhotos = ({ shown }: { shown: CatchDetail }) => (
  <div className={styles.photos}>
    <PhotoCarousel
      className={styles.whole}
      photos={shown.photos ?? []}
      addressOf={uncutUrl500}
      counter={(count, index) => (
        <span className={styles.counter}>
          {index + 1}/{count}
        </span>
      )}
    />
    {shown.isReleased && <span className={styles.released}>已放流</span>}
    <Recognition shown={shown} />
  </div>
)

/**
 * The note on AI recognition stays unless `isFishGuessed` is exactly false, so a catch that
 * doesn't tell counts as guessed.
 */
function Recognition({ shown }: { shown: CatchDetail }) {
  const { fishId, fishName, fishImage, fishLength, fishLengthEs, fishWeight, fishWeightEs } = shown
  // One of the three is enough: a catch with nothing but a length of 32 gets one chip and, where
  // it applies, the note. Unknown figures should be missing and not 0, because React prints the 0
  // that `0 && ...` leaves behind.
  if (!fishName && !fishLength && !fishWeight) return null
  return (
    <div className={styles.recognition}>
      <div className={styles.chips}>
        {fishName && (
          <button type="button" className={styles.species} onClick={() => openFishDictionaryPage(fishId)}>
            <Chip
              icon={
                fishImage && (
                  <PictureOr className={styles.fish} address={thumbnailUrl200(fishImage)} fallback={null} />
                )
              }
            >
              {fishName}
              <ChevronRight />
            </Chip>
          </button>
        )}
        {fishLength && (
          <Chip icon={<Ruler />}>
            <ValueWithUnit mark={estimateMark(fishLengthEs)} value={fishLength} unit="cm" />
          </Chip>
        )}
        {fishWeight && (
          <Chip icon={<Scale />}>
            <ValueWithUnit mark={estimateMark(fishWeightEs)} value={fishWeight} unit="kg" />
          </Chip>
        )}
      </div>
      {shown.isFishGuessed !== false && <small>* AI识别结果</small>}
    </div>
  )
}

/**
 * Stays a `span`, since the species chip lies inside a button, where block elements don't belong.
 * A missing icon draws nothing.
 */
const Chip = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <span className={styles.chip}>
    {icon}
    {children}
  </span>
)
