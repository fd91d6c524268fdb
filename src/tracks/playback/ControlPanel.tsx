/*
 * Draws the two forms of the replay's controls, a full panel with speeds and figures and a compact
 * one with a play button and a percentage. Both are observers that read the model and its clock,
 * so a tick of the clock renders them anew, and a press goes back through the model's methods; the
 * speed alone is set on the clock directly. They keep no state themselves, so swapping one panel
 * for the other leaves the replay as it is. The model's methods are handed over without their
 * object, so they have to stay bound to it.
 */
import { Slider } from 'antd-mobile'
import { ChevronDown, ChevronUp, Pause, Play, RotateCcw, Share2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { NamedValue } from '../../common/controls/ValueWithUnit'
import { distanceOf, formatElapsed, formatTrackTime, paceOf, speedOf } from '../../objects/tracks/trackFormat'
import { endOf } from '../../objects/tracks/trackSession'
import styles from './ControlPanel.module.css'
import type { TrackPlaybackModel } from './TrackPlaybackModel'

interface PanelProps {
  model: TrackPlaybackModel
}

/**
 * Factors for the clock, shown as 1.0x, 2.0x and 5.0x. The clock starts at factor 1, so without a
 * 1 here no chip would be marked at first.
 */
const speeds = [1, 2, 5]

export const FullControlPanel = observer(({ model }: PanelProps) => {
  // The session may be missing; then the range of times is left out. The figures come from the
  // model's getters and belong to the place that is reached, not to the whole track.
  const { clock, session } = model
  return (
    <section className={styles.panel} aria-label="回放控制">
      <div className={styles.speeds}>
        <ChoiceChips>
          {speeds.map(speed => (
            <ChoiceChip
              key={speed}
              chosen={clock.speedFactor === speed}
              onChoose={() => clock.setReplaySpeed(speed)}
            >
              {speed.toFixed(1)}x
            </ChoiceChip>
          ))}
        </ChoiceChips>
        <button
          type="button"
          className={styles.icon}
          aria-label="收起面板"
          onClick={model.collapseControlPanel}
        >
          <ChevronDown />
        </button>
      </div>
      <dl className={styles.tiles}>
        <NamedValue label="里程" {...distanceOf(model.distanceMeters)} />
        <NamedValue label="时长" value={formatElapsed(model.elapsedMs)} />
        <NamedValue label="均速" {...speedOf(model.speed)} />
        <NamedValue label="配速" {...paceOf(model.speed)} />
      </dl>
      <p className={styles.time}>
        <strong>当前时刻 {formatTrackTime(model.time)}</strong>
        {session && (
          <span>
            范围 {formatTrackTime(session.startAt)} - {formatTrackTime(endOf(session))}
          </span>
        )}
      </p>
      <ProgressSlider model={model} />
      <div className={styles.buttons}>
        <button type="button" className={styles.play} onClick={model.togglePlayback}>
          {clock.playing ? <Pause /> : <Play />}
          {clock.playing ? '暂停' : '播放'}
        </button>
        <button type="button" onClick={model.replayTrack}>
          <RotateCcw />
          重播
        </button>
        <button type="button" onClick={model.openPoster}>
          <Share2 />
          分享图
        </button>
      </div>
    </section>
  )
})

export const CompactControlPanel = observer(({ model }: PanelProps) => {
  // Progress goes from 0 to 1: 0.456 reads 46%, and from 0.995 on the rounding shows 100% while
  // the clock may still run.
  const { playing, progress } = model.clock
  return (
    <section className={`${styles.panel} ${styles.compact}`} aria-label="回放控制">
      <button
        type="button"
        className={styles.icon}
        aria-label={playing ? '暂停' : '播放'}
        onClick={model.togglePlayback}
      >
        {playing ? <Pause /> : <Play />}
      </button>
      <ProgressSlider model={model} />
      <output>{Math.round(progress * 100)}%</output>
      <button type="button" className={styles.icon} aria-label="展开面板" onClick={model.expandControlPanel}>
        <ChevronUp />
      </button>
    </section>
  )
})

/**
 * The slider uses the clock's own scale of 0 to 1, in steps of a thousandth. Both handlers are
 * needed: the first pauses the replay with each move, and the second lets it go on after the
 * finger has left.
 */
const ProgressSlider = observer(({ model }: PanelProps) => (
  <Slider
    aria-label="进度"
    className={styles.slider}
    max={1}
    step={0.001}
    value={model.clock.progress}
    onChange={value => model.scrubPlayback(Number(value))}
    onAfterChange={value => model.endPlaybackScrub(Number(value))}
  />
))
