/*
 * Shows the sheets for correcting one card: its species, a measure or the note. They are rendered
 * together, and the editor's sheet decides which is open. Species and note go through the editor
 * into the stored draft at once, so the note's button merely closes.
 */
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { WideButton } from '../../common/controls/WideButton'
import { BottomSheet } from '../../common/popups/BottomSheet'
import { MeasureSheet } from '../drafts/MeasureSheet'
import { SpeciesSheet } from '../drafts/SpeciesSheet'
import type { CardEditor } from './CardEditor'
import styles from './CardSheets.module.css'

const longestNote = 500

/** In which the user corrects a card. */
export const CardSheets = observer(({ editor }: { editor: CardEditor }) => {
  // close is used apart from its editor, as are chooseFish and write below, so they must stay
  // bound to it.
  const { card, sheet, close } = editor
  // Nothing has been opened yet, or the draft is gone.
  if (!card) return null
  // Leaves out the species that the card has already.
  const othersSeen = editor.seen.value?.flatMap(({ fish }) => (fish.fishId === card.fish?.fishId ? [] : fish))
  return (
    <>
      <SpeciesSheet
        draft={card}
        visible={sheet === 'fish'}
        seen={othersSeen}
        onChoose={editor.chooseFish}
        onClose={close}
      />
      <MeasureSheet
        draft={card}
        measure={sheet === 'fish' || sheet === 'note' ? undefined : sheet}
        onClose={close}
      />
      <BottomSheet visible={sheet === 'note'} onClose={close} title="补充说明">
        <div className={styles.note}>
          <AppTextField
            multiline
            autoFocus
            rows={5}
            maxLength={longestNote}
            hintText="补充说明（选填）"
            value={card.content}
            onChanged={editor.write}
          />
          <WideButton onClick={close}>确定</WideButton>
        </div>
      </BottomSheet>
    </>
  )
})
