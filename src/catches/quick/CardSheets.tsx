import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { AppTextField } from '../../common/controls/AppTextField'
import { WideButton } from '../../common/controls/WideButton'
import { BottomSheet } from '../../common/popups/BottomSheet'
import { ValueSliderSheet } from '../../common/popups/ValueSliderSheet'
import { FishSearchSheet } from '../../fish/FishSearchSheet'
import type { CardEditor } from './CardEditor'
import styles from './CardSheets.module.css'
import { weightOf } from './quickCatch'

/** The user's fish may be larger than any that the books know. */
const upTo = (largest: number | undefined, otherwise: number) =>
  largest ? Math.max(2, Math.ceil(1.2 * largest)) : otherwise

const longestNote = 500

/** In which the user corrects a card. */
export const CardSheets = observer(({ editor }: { editor: CardEditor }) => {
  const { card, sheet, close } = editor
  const { historyLog = [], historyCity = [] } = editor.species.value ?? {}
  return (
    <>
      <FishSearchSheet
        visible={sheet === 'fish'}
        hot={historyLog.length > 0 ? historyLog : undefined}
        nearby={historyCity}
        onChoose={editor.chooseFish}
        onClose={close}
      />
      <ValueSliderSheet
        visible={sheet === 'length'}
        title="长度"
        unit="厘米"
        step={1}
        onConfirm={editor.setLength}
        onClose={close}
        maximum={upTo(card?.maxFishLength, 200)}
        initialValue={card?.fishLength ?? 0}
      />
      <ValueSliderSheet
        visible={sheet === 'weight'}
        title="重量"
        unit="公斤"
        step={0.1}
        onConfirm={editor.setWeight}
        onClose={close}
        maximum={upTo(card?.maximumWeight, 50)}
        initialValue={(card && weightOf(card)) ?? 0}
      />
      <BottomSheet visible={sheet === 'note'} onClose={close} title="补充说明">
        <Note text={card?.content ?? ''} onConfirm={editor.setNote} />
      </BottomSheet>
    </>
  )
})

function Note({ text: initial, onConfirm }: { text: string; onConfirm: (text: string) => void }) {
  const [text, setText] = useState(initial)
  return (
    <div className={styles.note}>
      <AppTextField
        multiline
        autoFocus
        rows={5}
        maxLength={longestNote}
        hintText="补充说明（选填）"
        value={text}
        onChanged={setText}
      />
      <WideButton onClick={() => onConfirm(text)}>确定</WideButton>
    </div>
  )
}
