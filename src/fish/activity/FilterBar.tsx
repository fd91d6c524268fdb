/*
 * Shows the fishing method and the species of the index as chips, with a label for where the index
 * comes from. Both chips set the same choosing flag, which opens SpeciesPickerSheet; the sheet
 * gets the model itself, and close resets the flag.
 */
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
  const { status, since, value } = model.index
  // A source named by the index goes first. Otherwise the live label needs a loaded index without
  // since, so one that carries since is not called live; then origin is false and no label is
  // drawn.
  const origin = value?.source ?? (status === 'loaded' && !since && '实时监测')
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
      {origin && <span className={styles.live}>{origin}</span>}
      <SpeciesPickerSheet index={model} visible={choosing} onClose={close} />
    </div>
  )
})
