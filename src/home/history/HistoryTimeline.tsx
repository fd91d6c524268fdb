/*
 * Draws the control for old pictures in one of three states: a button that offers them, a panel
 * with their dates, or nothing. HistoryImagery holds all the state and the timer; taps here call
 * it, and the observer redraws from what it then says.
 */
import { History, Pause, Play, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { tick } from '../../platform/haptics'
import type { HistoryImagery } from './HistoryImagery'
import styles from './HistoryTimeline.module.css'

/** A small button that opens the old pictures; then all of them by their dates. */
export const HistoryTimeline = observer(({ overlay: imagery }: { overlay: HistoryImagery }) => {
  // `togglePlayback` is called without its object, as is `leave` below, so both have to stay bound
  // to the model.
  const { frames, index, playing, loading, togglePlayback } = imagery
  // Serves the opening button, too: the first toggle opens the panel and starts playing at once.
  const toggle = () => {
    tick()
    togglePlayback()
  }
  if (imagery.offered) {
    return (
      <button type="button" className={styles.door} onClick={toggle}>
        <History />
        历史影像
      </button>
    )
  }
  // Neither offered nor open: there are no pictures here, or the map is out of their reach or held
  // by another tool.
  if (!imagery.opened) return null
  // A date of 2017-05-12 is shown as 2017 and 5月, as `Number` drops the leading zero. The last
  // button stands for the index `frames.length`, the map of today.
  return (
    <section className={styles.panel} aria-label="历史影像">
      <button type="button" className={styles.play} aria-label={playing ? '暂停' : '播放'} onClick={toggle}>
        {playing ? <Pause /> : <Play />}
      </button>
      <div className={styles.frames}>
        {frames.map(({ id, date }, at) => (
          <button
            key={id}
            type="button"
            aria-pressed={at === index}
            aria-busy={at === index && loading}
            onClick={() => imagery.show(at)}
          >
            <b>{date.slice(0, 4)}</b>
            {Number(date.slice(5, 7))}月
          </button>
        ))}
        <button
          type="button"
          aria-pressed={index >= frames.length}
          onClick={() => imagery.show(frames.length)}
        >
          <b>最新</b>
        </button>
      </div>
      <button type="button" className={styles.leave} onClick={imagery.leave}>
        <X />
        退出
      </button>
    </section>
  )
})
