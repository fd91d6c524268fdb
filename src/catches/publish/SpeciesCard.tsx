/*
 * Shows which species are on offer, lets the user pick one or search for another, and lists the
 * measures below. SpeciesChoice supplies the offers, the warning and the state of recognition,
 * while the chosen fish is read from the draft. Tiles appear as soon as anything is offered;
 * otherwise a line of text and a wide button take their place.
 */
import { CircleCheck, Circle as CircleIcon } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { WideButton } from '../../common/controls/WideButton'
import { FishPicture } from '../../fish/FishPicture'
import type { CaughtFish } from '../../fish/fishEntries'
import { WarningNote } from '../../fish/WarningNote'
import { SpeciesSheet } from '../drafts/SpeciesSheet'
import { ProtectedNote } from '../ProtectedNote'
import type { CatchFormModel } from './CatchFormModel'
import { MeasureRows } from './MeasureRows'
import styles from './SpeciesCard.module.css'
import type { SpeciesChoice } from './SpeciesChoice'

/** What was caught, and how big it was. */
export const SpeciesCard = observer(({ model }: { model: CatchFormModel }) => {
  // Both ways to the search, the small button beside the tiles and the wide one without them, open
  // the same sheet.
  const [searching, setSearching] = useState(false)
  const { species, draft } = model
  const search = () => setSearching(true)
  // The heading has three cases: no fish yet asks the user to pick, a guessed fish is marked as
  // recognised, and a fish the user chose leaves it blank. Tapping the guessed tile makes it the
  // user's own, so that mark goes. A warning replaces the recognition text, or stands above the
  // tiles.
  return (
    <SoftCard>
      {species.warning && <WarningNote>{species.warning}</WarningNote>}
      {species.offered.length > 0 ? (
        <>
          <p className={styles.head}>
            {draft.fish ? draft.isFishGuessed && 'AI智能识别' : '可能是以下鱼种，请选择'}
            <button type="button" onClick={search}>
              手动选择
            </button>
          </p>
          <div className={styles.tiles}>
            {species.offered.map(fish => (
              <FishTile
                key={fish.fishId}
                fish={fish}
                chosen={fish.fishId === draft.fish?.fishId}
                onClick={() => species.choose(fish)}
              />
            ))}
          </div>
          {draft.fish && <ProtectedNote fish={draft.fish} />}
        </>
      ) : (
        <div className={styles.unknown}>
          {!species.warning && <p>{words[species.recognition]}</p>}
          <WideButton onClick={search}>+ 手动添加鱼种信息</WideButton>
        </div>
      )}
      <MeasureRows draft={draft} />
      <SpeciesSheet
        draft={draft}
        visible={searching}
        onClose={() => setSearching(false)}
        onChoose={species.add}
      />
    </SoftCard>
  )
})

/**
 * The Record type demands a text for every state of recognition. The one for done is empty because
 * the offered tiles then take its place.
 */
const words: Record<SpeciesChoice['recognition'], string> = {
  none: '照片上传后自动识别鱼种',
  running: '识别中...',
  done: '',
  unknown: '没有认出这条鱼，请手动选择',
  failed: '识别失败，请手动选择',
}

interface TileProps {
  fish: CaughtFish
  /**
   * Decided by fishId, not by object, so a copy of the same species in the draft still marks its
   * tile.
   */
  chosen: boolean
  onClick: () => void
}

const FishTile = ({ fish, chosen, onClick }: TileProps) => (
  <button type="button" className={styles.tile} aria-pressed={chosen} onClick={onClick}>
    {chosen ? <CircleCheck className={styles.mark} /> : <CircleIcon className={styles.mark} />}
    <FishPicture image={fish.fishImage} />
    <span className={styles.name}>{fish.fishName}</span>
  </button>
)
