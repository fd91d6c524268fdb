/*
 * Offers two buttons: one starts recording a catch with this place, the other calls `onCorrect`.
 * The card keeps no state and leaves to its parent what a correction needs, such as the current
 * name.
 */
import { Fish, MessageSquareText } from 'lucide-react'
import { recordCatch } from '../../catches/recordCatch'
import { SoftCard } from '../../common/controls/cards'
import type { MapPlace } from '../place'
import styles from './ShareCard.module.css'

interface Props {
  place: MapPlace
  onCorrect: () => void
}

/** Lets the user publish a catch here, or correct what the page says. */
export const ShareCard = ({ place, onCorrect }: Props) => (
  <SoftCard title="渔获与反馈">
    <div className={styles.buttons}>
      <button type="button" className={styles.share} onClick={() => recordCatch(place)}>
        <Fish />
        晒渔获
      </button>
      <button type="button" className={styles.correct} onClick={onCorrect}>
        <MessageSquareText />
        反馈
      </button>
    </div>
  </SoftCard>
)
