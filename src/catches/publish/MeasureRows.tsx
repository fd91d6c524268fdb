/*
 * Lists one row for each entry of measures, and all rows share a single MeasureSheet that opens
 * for whichever was tapped.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { estimateMark } from '../../caught/catchSummary'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import type { CatchDraft } from '../drafts/catchDraft'
import { isEstimate, type Measure, MeasureSheet, measures, measureText } from '../drafts/MeasureSheet'
import styles from './MeasureRows.module.css'

export const MeasureRows = observer(({ draft }: { draft: CatchDraft }) => {
  // Undefined while no measure is being entered; closing the sheet brings it back to that.
  const [measure, setMeasure] = useState<Measure>()
  // Object.keys gives plain strings, so the cast is needed to index measures. The rows follow the
  // order of the keys in measures.
  return (
    <>
      {(Object.keys(measures) as Measure[]).map(each => (
        <button key={each} type="button" className={styles.row} onClick={() => setMeasure(each)}>
          {measures[each].title}
          <ValueWithUnit
            className={styles.value}
            mark={estimateMark(isEstimate(draft, each))}
            value={measureText(draft, each)}
            unit={measures[each].unit}
          />
        </button>
      ))}
      <MeasureSheet draft={draft} measure={measure} onClose={() => setMeasure(undefined)} />
    </>
  )
})
