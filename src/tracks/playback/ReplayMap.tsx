/*
 * Shows the track on a map and lays marks over it: the ends, the stays reached so far, a running
 * mark and the percentage. The map is built once from the playback's points, while the marks are
 * small observers that ask it for pixels. So a tick of the clock moves the running mark without
 * building the map again. The playback has to be loaded with at least two points before this is
 * rendered.
 */
import { Coffee } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { usePageLife } from '../../common/PageLife'
import type { MapRenderer } from '../../map/MapRenderer'
import { MapView } from '../../map/MapView'
import { SourceNotice } from '../../map/SourceNotice'
import { formatStay } from '../../objects/tracks/trackFormat'
import { ellipsoidDistanceMeters } from '../../shared/distance'
import { EndMarks } from './EndMarks'
import { linesOf } from './playbackPoint'
import styles from './ReplayMap.module.css'
import { TrackMap } from './TrackMap'
import type { TrackPlaybackModel } from './TrackPlaybackModel'

/** Above lies the progress. */
const inset = { top: 74, right: 40, bottom: 40, left: 40 }
/**
 * In the order that EndMarks expects: start, then end.
 */
const labels = ['起点', '终点'] as const

/** The whole track, with a mark that runs along it. */
export const ReplayMap = observer(({ model }: { model: TrackPlaybackModel }) => {
  const life = usePageLife()
  const { points } = model.playback!
  const places = points.map(({ position }) => position)
  // The first render's points stay in the map for good. Other points need a new component, which
  // the page gets by using their number as the key.
  const [track] = useState(() => new TrackMap(life, inset, places, linesOf(points)))
  return (
    <section className={styles.card} aria-label="轨迹地图">
      <MapView map={track.map} still>
        <Marks model={model} track={track} />
        <SourceNotice text={track.source?.sourcesNum} />
        <Progress model={model} />
      </MapView>
    </section>
  )
})

interface MarksProps {
  model: TrackPlaybackModel
  track: TrackMap
}

const Marks = observer(({ model, track: { map } }: MarksProps) => {
  const points = model.playback!.points
  const start = map.pointOf(points[0]!.position)
  const end = map.pointOf(points.at(-1)!.position)
  // Without pixels for both ends no mark is shown at all. The stays below rely on this when they
  // take their own pixels for granted.
  if (!start || !end) return null
  return (
    <>
      <RunningMark model={model} map={map} />
      <EndMarks start={start} end={end} labels={labels} />
      <StopMarks model={model} map={map} />
    </>
  )
})

interface MovingMarksProps {
  model: TrackPlaybackModel
  map: MapRenderer
}

const StopMarks = observer(({ model, map }: MovingMarksProps) =>
  model.reachedStops.map(({ position, durationMs, pointIndex }) => {
    const { x, y } = map.pointOf(position)!
    return (
      <b key={pointIndex} className={styles.stop} style={{ '--x': `${x}px`, '--y': `${y}px` } as object}>
        <Coffee />
        停留{formatStay(durationMs)}
      </b>
    )
  }),
)

/** At the ends their own marks are enough. */
const atEnd = 2.5

/**
 * Hidden within 2.5 metres of either end, measured straight and not along the way. A track that
 * passes its start half-way loses the mark there for a moment too.
 */
const RunningMark = observer(({ model, map }: MovingMarksProps) => {
  const { position } = model
  const points = model.playback!.points
  const ends = [points[0]!, points.at(-1)!]
  if (ends.some(end => ellipsoidDistanceMeters(end.position, position) <= atEnd)) return null
  const point = map.pointOf(position)
  return point ? <i className={styles.running} style={{ translate: `${point.x}px ${point.y}px` }} /> : null
})

const Progress = observer(({ model }: { model: TrackPlaybackModel }) => (
  <span className={styles.progress}>回放进度 {Math.round(model.clock.progress * 100)}%</span>
))
