import { ChevronRight } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { FishPicture } from '../FishPicture'
import { openFishDictionaryPage } from '../pages'
import type { IndexFish } from './fishIndexData'
import styles from './SpeciesLink.module.css'

/** Opens the page of the species that the index is for. */
export const SpeciesLink = ({ fish }: { fish: IndexFish }) => (
  <SoftCard className={styles.link} onClick={() => openFishDictionaryPage(fish.fishId)}>
    <FishPicture image={fish.fishImage} />
    <span>
      <b>{fish.fishName}百科</b>
      <small>习性、饵料和钓友渔获</small>
    </span>
    <ChevronRight />
  </SoftCard>
)
