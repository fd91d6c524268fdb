/*
 * Lets the user pick a fishing method and a species in a bottom sheet. Choices works on a
 * SpeciesPickerModel of its own, so turning to another method loads that list without touching the
 * page. Only a tap on a species hands method, species and list to the page's model and closes the
 * sheet.
 */
import { Check, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { ChoiceChip } from '../../common/controls/ChoiceChip'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageLife } from '../../common/PageLife'
import { BottomSheet } from '../../common/popups/BottomSheet'
import { FishPicture } from '../FishPicture'
import type { FishingIndexModel } from './FishingIndexModel'
import { fishingMethods, type IndexFish } from './fishIndexData'
import { SpeciesPickerModel } from './SpeciesPickerModel'
import styles from './SpeciesPickerSheet.module.css'

interface Props {
  index: FishingIndexModel
  visible: boolean
  onClose: () => void
}

/**
 * Closing by the button or by the sheet itself commits nothing. Someone whose page is on 't' can
 * look through 'l', close, and the page is still on 't'.
 */
export function SpeciesPickerSheet({ index, visible, onClose }: Props) {
  const title = (
    <span className={styles.title}>
      选择钓法 & 鱼种
      <button type="button" className={styles.close} aria-label="关闭" onClick={onClose}>
        <X />
      </button>
    </span>
  )
  return (
    <BottomSheet visible={visible} onClose={onClose} title={title}>
      <Choices index={index} onClose={onClose} />
    </BottomSheet>
  )
}

const Choices = observer(({ index, onClose }: Omit<Props, 'visible'>) => {
  const life = usePageLife()
  // Held in state so that a render doesn't throw away the method being looked at. The model starts
  // with the page's method and list if that list is loaded; otherwise no chip is chosen until one
  // is tapped.
  const [model] = useState(() => new SpeciesPickerModel(life, index))
  return (
    <div className={styles.choices}>
      <h3 className={styles.label}>钓法</h3>
      <div className={styles.methods}>
        {fishingMethods.map(({ code, name }) => (
          <ChoiceChip
            key={code}
            chosen={code === model.offered.subject}
            onChoose={() => model.offered.turnTo(code)}
          >
            {name}
          </ChoiceChip>
        ))}
      </div>
      <h3 className={styles.label}>目标鱼种</h3>
      {/* Those of another method begin at the top. */}
      <div key={model.offered.subject} className={styles.list}>
        <LoadView state={model.offered}>
          {offered =>
            offered.length === 0 ? (
              <EmptyView text="暂无鱼种数据" />
            ) : (
              <LongList items={offered}>
                {fish => (
                  <SpeciesRow
                    key={fish.fishId}
                    fish={fish}
                    selected={model.isSelected(fish)}
                    onClick={() => {
                      // Stores the choice for the next start and changes the page's species, from
                      // which the page's model derives the new subject of its index. Tapping the
                      // species already chosen runs the same way.
                      model.choose(fish)
                      onClose()
                    }}
                  />
                )}
              </LongList>
            )
          }
        </LoadView>
      </div>
    </div>
  )
})

function SpeciesRow({
  fish,
  selected,
  onClick,
}: {
  fish: IndexFish
  /**
   * Comes from the caller, which also compares the method: a species offered for both 't' and 'l'
   * is marked only under the method the page uses.
   */
  selected: boolean
  onClick: () => void
}) {
  return (
    <button type="button" className={styles.row} aria-pressed={selected} onClick={onClick}>
      <FishPicture image={fish.fishImage} />
      <span className={styles.texts}>
        <strong>{fish.fishName}</strong>
        {fish.strategyNote && <small>{fish.strategyNote}</small>}
      </span>
      {selected && <Check className={styles.check} />}
    </button>
  )
}
