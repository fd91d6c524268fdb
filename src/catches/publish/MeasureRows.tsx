import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { estimateMark, weightText } from '../../caught/catchSummary'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { ValueSliderSheet } from '../../common/popups/ValueSliderSheet'
import type { CatchFormModel } from './CatchFormModel'
import styles from './MeasureRows.module.css'

interface Measure {
  key: 'fishLength' | 'fishWeight' | 'waterDepth'
  title: string
  unit: string
  step: number
  /** Where the slider stands while nothing is known. */
  start: number
}

const measures: Measure[] = [
  { key: 'fishLength', title: '长度', unit: '厘米', step: 1, start: 20 },
  { key: 'fishWeight', title: '重量', unit: '公斤', step: 0.1, start: 1 },
  { key: 'waterDepth', title: '水深', unit: '米', step: 0.1, start: 1 },
]

/** The length that a fish can have, with some room for a record. */
const withRoom = (known: number | undefined, usual: number) => {
  const most = Math.ceil((known ?? usual) * 1.2)
  return most > 1 ? most : usual
}

export const MeasureRows = observer(({ model }: { model: CatchFormModel }) => {
  const [measured, setMeasured] = useState<Measure>()
  const { draft } = model
  const most = {
    fishLength: withRoom(draft.fish?.maximumLength, 200),
    fishWeight: withRoom(draft.fish?.maximumWeight, 50),
    waterDepth: 10,
  }
  const shownValue = ({ key, step }: Measure) => {
    const value = draft[key]
    if (value === undefined) return dash
    if (key === 'fishWeight') return weightText(value)
    return step === 1 ? Math.floor(value) : value.toFixed(1)
  }
  const isEstimate = ({ key }: Measure) => key !== 'waterDepth' && !!draft[key] && draft[`${key}Es`]
  const { key, title, unit, step, start } = measured ?? measures[0]!
  return (
    <>
      {measures.map(measure => (
        <button key={measure.key} type="button" className={styles.row} onClick={() => setMeasured(measure)}>
          {measure.title}
          <ValueWithUnit
            className={styles.value}
            mark={estimateMark(isEstimate(measure))}
            value={shownValue(measure)}
            unit={measure.unit}
          />
        </button>
      ))}
      <ValueSliderSheet
        visible={measured !== undefined}
        onClose={() => setMeasured(undefined)}
        title={title}
        unit={unit}
        step={step}
        maximum={most[key]}
        initialValue={draft[key] ?? start}
        onConfirm={value => model.measure(key, value)}
      />
    </>
  )
})
