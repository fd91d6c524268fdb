import { ChevronDown, Fish, Waves } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useCallback, useState } from 'react'
import styles from './FilterBar.module.css'
import type { FishingIndexModel } from './FishingIndexModel'
import { fishingMethods } from './fishIndexData'
import { SpeciesPickerSheet } from './SpeciesPickerSheet'

/** Method and species of the index, as two chips. Both open the same sheet to change them. */
export const FilterBar = observer(({ model }: { model: FishingIndexModel }) => {
  const [choosing, setChoosing] = useState(false)
  const close = useCallback(() => setChoosing(false), [])
  const method = fishingMethods.find(({ code }) => code === model.fishingType)
  const isLive = model.index.status === 'loaded' && !model.index.since
  return (
    <div className={styles.bar}>
      <button type="button" className={styles.chip} onClick={() => setChoosing(true)}>
        <Waves />
        {method?.name}
        <ChevronDown className={styles.arrow} />
      </button>
      <button type="button" className={`${styles.chip} ${styles.species}`} onClick={() => setChoosing(true)}>
        <Fish />
        {model.selectedFish?.fishName ?? '选择鱼种'}
        <ChevronDown className={styles.arrow} />
      </button>
      {isLive && <span className={styles.live}>实时监测</span>}
      <SpeciesPickerSheet index={model} visible={choosing} onClose={close} />
    </div>
  )
})
