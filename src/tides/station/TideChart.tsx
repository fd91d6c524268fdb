/*
 * Shows the day's curve with the switches below it. Two local choices steer it: the series picks
 * the line to draw, the mode picks whose recommended hours are coloured and in which colour. Both
 * stay as they are when the model moves to another day, since they live in this component.
 */
import { Fish, Shell } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type CSSProperties, useState } from 'react'
import { LoadingView } from '../../common/loading/waitingViews'
import { showToast } from '../../common/popups/toast'
import styles from './TideChart.module.css'
import { type Series, seriesKinds, TideCurve } from './TideCurve'
import type { TideDetailModel } from './TideDetailModel'

/**
 * The keys make up the type Mode. A third mode would also need the two-way choices of windows and
 * of the next mode changed, as these know just sea and fishing.
 */
const modes = {
  sea: { title: '赶海模式', colour: '#115e59', icon: Shell },
  fishing: { title: '垂钓模式', colour: '#9a3412', icon: Fish },
} as const
type Mode = keyof typeof modes

/** The day's curve, with what it shows and whose hours it colours. */
export const TideChart = observer(({ model }: { model: TideDetailModel }) => {
  const [series, setSeries] = useState<Series>('tideHeight')
  const [mode, setMode] = useState<Mode>('sea')
  const { detail } = model
  // This line is looked at for its number of points alone; TideCurve takes its own from the model.
  const line = series === 'tideHeight' ? model.course?.line : model.speeds
  const change = (next: Mode) => {
    setMode(next)
    showToast(modes[next].title)
  }
  // A curve needs two points. Without a detail the day is still awaited; with one but too few
  // points there is nothing to draw, and the text says so.
  return (
    <div className={styles.chart}>
      {detail && detail.hours.length > 1 && line && line.points.length > 1 ? (
        <TideCurve
          model={model}
          series={series}
          windows={mode === 'sea' ? detail.foragingWindows : detail.fishingWindows}
          windowColour={modes[mode].colour}
        />
      ) : (
        <div className={styles.blank}>{detail ? '暂无数据' : <LoadingView />}</div>
      )}
      <div className={styles.switches}>
        <div className={styles.series}>
          {(Object.keys(seriesKinds) as Series[]).map(key => (
            <button
              type="button"
              key={key}
              aria-pressed={key === series}
              style={{ '--colour': seriesKinds[key].colour } as CSSProperties}
              onClick={() => setSeries(key)}
            >
              {seriesKinds[key].title}
            </button>
          ))}
        </div>
        <ModeButton mode={mode} change={change} />
      </div>
    </div>
  )
})

function ModeButton({ mode, change }: { mode: Mode; change: (mode: Mode) => void }) {
  const { title, colour, icon: ModeIcon } = modes[mode]
  return (
    <button
      type="button"
      className={styles.mode}
      aria-label={title}
      style={{ background: colour }}
      onClick={() => change(mode === 'sea' ? 'fishing' : 'sea')}
    >
      <ModeIcon />
    </button>
  )
}
