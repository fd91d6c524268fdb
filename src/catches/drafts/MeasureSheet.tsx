import { useState } from 'react'
import { weightText } from '../../caught/catchSummary'
import { dash } from '../../common/format'
import { ValueSliderSheet } from '../../common/popups/ValueSliderSheet'
import { sliderEnd } from '../../shared/formLimits'
import type { CatchDraft } from './catchDraft'
import { changeDraft } from './catchDrafts'

/** What can be measured, and where its slider stands while nothing is known. */
export const measures = {
  fishLength: { title: '长度', unit: '厘米', step: 1, start: 20 },
  fishWeight: { title: '重量', unit: '公斤', step: 0.1, start: 1 },
  waterDepth: { title: '水深', unit: '米', step: 0.1, start: 1 },
}
export type Measure = keyof typeof measures

export function measureText(draft: CatchDraft, measure: Measure): string {
  const value = draft[measure]
  if (value === undefined) return dash
  if (measure === 'fishWeight') return weightText(value)
  return measure === 'fishLength' ? String(Math.floor(value)) : value.toFixed(1)
}

export const isEstimate = (draft: CatchDraft, measure: Measure): boolean =>
  measure !== 'waterDepth' && draft[measure] !== undefined && draft[`${measure}Es`]

interface Props {
  draft: CatchDraft
  /** What is being measured; missing while the sheet is closed. */
  measure?: Measure
  onClose: () => void
}

/** In which the user says how long, heavy or deep it was. */
export function MeasureSheet({ draft, measure, onClose }: Props) {
  // While the sheet slides away, it still shows what it was about.
  const [shown, setShown] = useState<Measure>('fishLength')
  if (measure && measure !== shown) setShown(measure)
  const { start, ...slider } = measures[shown]
  const { maximumLength, maximumWeight } = draft.fish ?? {}
  const most = {
    fishLength: maximumLength ? sliderEnd(maximumLength) : 200,
    fishWeight: maximumWeight ? sliderEnd(maximumWeight) : 50,
    waterDepth: 10,
  }
  // Small species are weighed in steps of 10 g.
  const isSmall = shown === 'fishWeight' && most.fishWeight <= 2
  return (
    <ValueSliderSheet
      {...slider}
      step={isSmall ? 0.01 : slider.step}
      visible={measure !== undefined}
      onClose={onClose}
      maximum={most[shown]}
      initialValue={draft[shown] ?? start}
      onConfirm={value =>
        changeDraft(draft, { [shown]: value, ...(shown !== 'waterDepth' && { [`${shown}Es`]: false }) })
      }
    />
  )
}
