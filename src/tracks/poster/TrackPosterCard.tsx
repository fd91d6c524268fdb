import { clamp } from '../../base/numbers'
import { NamedValue, ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDate } from '../../common/format'
import { amountOf } from '../../common/units'
import { distanceOf, formatElapsed, formatTrackTime } from '../../objects/tracks/trackFormat'
import { endOf, type TrackSession } from '../../objects/tracks/trackSession'
import { EndMarks, type EndMarksProps } from '../playback/EndMarks'
import type { PlaybackPoint } from '../playback/playbackPoint'
import { RouteDrawing } from './RouteDrawing'
import styles from './TrackPosterCard.module.css'

/** Pixels. */
export interface PosterSize {
  width: number
  height: number
}

/** A map's picture, as large as the poster, and where the track begins and ends on it. */
export interface PosterMap extends Pick<EndMarksProps, 'start' | 'end'> {
  address: string
  /** Whose map it is. */
  notice?: string
}

interface TrackPosterCardProps {
  session: TrackSession
  points: readonly PlaybackPoint[]
  size: PosterSize
  /** Without one the track is drawn on a plain ground. */
  map?: PosterMap
}

const labels = ['起', '终'] as const

export function TrackPosterCard({ session, points, size, map }: TrackPosterCardProps) {
  const { title, startAt, distanceMeters, activeDurationMs, avgSpeedMps, maxSpeedMps } = session
  return (
    <article className={styles.poster} style={size}>
      {map ? (
        <>
          <img className={styles.map} src={map.address} alt="" />
          <EndMarks start={map.start} end={map.end} labels={labels} />
        </>
      ) : (
        <RouteDrawing points={points} />
      )}
      <header className={styles.top}>
        <span className={styles.badge}>{formatDate(new Date(startAt), 'MM/dd')} 轨迹回放</span>
        <h2>{shortened(title.trim()) || '今天的轨迹'}</h2>
        <p>
          {formatTrackTime(startAt)} - {formatTrackTime(endOf(session))}
        </p>
      </header>
      <footer className={styles.bottom}>
        <ValueWithUnit className={styles.distance} {...distanceOf(distanceMeters)} />
        <p>本次里程</p>
        <dl>
          <NamedValue label="时长" value={formatElapsed(activeDurationMs)} />
          <NamedValue label="均速" {...posterSpeed(avgSpeedMps)} />
          {/* On a short way no speed was held for long enough to be called one. */}
          <NamedValue label="峰值" {...posterSpeed(Math.max(avgSpeedMps, maxSpeedMps))} />
        </dl>
        {map?.notice && <small className={styles.notice}>{map.notice}</small>}
      </footer>
    </article>
  )
}

/** So many Chinese letters fit two lines, wherever these break. */
const longestTitle = 14

/** Done here, since a picture made of the page cuts lines without "…". */
export function shortened(title: string): string {
  let width = 0
  const letters = [...title]
  const fitting = letters.findIndex(letter => {
    width += /[\u2e80-\uffff]/.test(letter) ? 1 : 0.6
    return width > longestTitle
  })
  return fitting < 0 ? title : `${letters.slice(0, fitting - 1).join('')}…`
}

/** Unlike in the replay, whoever stood has a speed. */
export const posterSpeed = (metresPerSecond: number) =>
  amountOf(clamp(metresPerSecond * 3.6, 0, 400), 1, 'km/h')
