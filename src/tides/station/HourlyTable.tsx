/*
 * Lists the day's hours, with a button to unfold or fold the list when there are more than
 * firstRows. The model decides which rows show and which is highlighted; each row is handed its
 * height and trend by hour.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { HourlyRow } from './HourlyRow'
import styles from './HourlyTable.module.css'
import { firstRows, type TideDetailModel } from './TideDetailModel'

export const HourlyTable = observer(({ model }: { model: TideDetailModel }) => {
  // hours is the whole day and decides on the button and the empty text; rows is what is drawn.
  // highlightedRow is an index into rows, not an hour.
  const { hours, rows, hourlyExpanded, highlightedRow, course } = model
  return (
    <SoftCard title="逐小时数据" className={styles.card}>
      {rows.map((hour, i) => (
        <HourlyRow
          key={hour.hour}
          hour={hour}
          height={model.heightAt(hour.hour)}
          rising={course?.isRising(hour.hour)}
          highlighted={i === highlightedRow}
        />
      ))}
      {hours.length === 0 && <p className={styles.empty}>{model.detail ? '暂无数据' : '加载中...'}</p>}
      {hours.length > firstRows && (
        <button type="button" className={styles.toggle} onClick={() => model.toggleHourly()}>
          {hourlyExpanded ? '收起' : '查看完整数据'}
          {hourlyExpanded ? <ChevronUp /> : <ChevronDown />}
        </button>
      )}
    </SoftCard>
  )
})
