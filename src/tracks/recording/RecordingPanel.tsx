/*
 * Shows the state of the shared recording and hands the user's commands to it. LiveTrack decides
 * between the small sign, the full panel and nothing; within the panel, a session decides between
 * the start buttons and the controls. The parts are observers that read recording and
 * currentLocation directly, so few props are passed down. The open panel also tells the map how
 * much room it covers.
 */
import {
  CirclePlay,
  CircleStop,
  LocateFixed,
  Mountain,
  Pause,
  Play,
  SatelliteDish,
  Target,
  X,
} from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { dash } from '../../common/format'
import { currentLocation } from '../../location/currentLocation'
import type { MapRenderer } from '../../map/MapRenderer'
import { push } from '../../navigation/stack'
import { averageSpeed } from '../../objects/tracks/averageSpeed'
import { formatDistance, formatDuration } from '../../objects/tracks/trackFormat'
import { measuresInBackground } from '../../platform/backgroundLocation'
import { PlaceDangers } from '../../weather/PlaceDangers'
import type { LiveTrack } from '../live/LiveTrack'
import { recordingPermissionGuidePage, trackPlaybackPage } from '../pages'
import { HoldButton } from './HoldButton'
import styles from './RecordingPanel.module.css'
import { recording } from './recording'
import { onlyInFront } from './recordingPermissions'

/** The panel over the map, from before the start of a recording until its end; a small sign while the user measures. */
export const RecordingPanel = observer(({ overlay, map }: { overlay: LiveTrack; map: MapRenderer }) =>
  overlay.isAside ? (
    <p className={styles.aside}>
      <Dot />
      {states[stateNow()!]} {formatDistance(recording.session!.distanceMeters)}
    </p>
  ) : overlay.panelOpen ? (
    <section className={styles.panel} aria-label="轨迹记录" ref={panel => leaveRoomFor(panel!, map)}>
      <Figures />
      <Signal />
      {currentLocation.position && (
        <PlaceDangers position={currentLocation.position} className={styles.dangers} />
      )}
      {!measuresInBackground && (recording.session || recording.awaited) && (
        <p className={styles.hint}>{onlyInFront}</p>
      )}
      {recording.hint && (
        <button type="button" className={styles.hint} onClick={() => push(recordingPermissionGuidePage)}>
          {recording.hint}
        </button>
      )}
      {recording.closing && recording.step.busy && (
        <p className={styles.hint}>正在等待终点的定位，按“结束中”可不等定位，直接结束</p>
      )}
      <div className={styles.buttons}>
        {recording.session ? <Controls track={overlay} /> : <Start track={overlay} />}
      </div>
    </section>
  ) : null,
)

/** However it grows. */
function leaveRoomFor(panel: HTMLElement, map: MapRenderer) {
  // An observer reports once as soon as it begins to observe, so the map gets the first height
  // without a separate call. The room reaches to the lower edge of the panel: at an offset of 12
  // and a height of 180 it is 192.
  const growth = new ResizeObserver(() => map.leaveRoom(panel.offsetTop + panel.offsetHeight))
  growth.observe(panel)
  // React runs this when the panel goes, and also when a render brings a new ref function, as the
  // inline one in RecordingPanel is. The room is then given up and measured again.
  return () => {
    growth.disconnect()
    map.leaveRoom(0)
  }
}

const states = { recording: '录制中', paused: '暂停中' } as const

/**
 * The cast isn't checked at run time: a status without an entry in states would show no word.
 * Without a session this is undefined, and Figures tells waiting from not started by itself.
 */
const stateNow = () => recording.session?.status as keyof typeof states | undefined

const Dot = observer(() => {
  const state = stateNow()
  // Blinks with the recorded time: at 3400 ms the second is 3, which is odd, so the dot is faint;
  // at 4000 ms it is full again. While paused it stays full.
  const faint = state === 'recording' && Math.floor(recording.duration / 1000) % 2 === 1
  return <span className={`${styles.dot} ${state ? styles[state] : ''} ${faint ? styles.faint : ''}`} />
})

const Figures = observer(() => {
  const { session, duration, awaited } = recording
  const state = stateNow()
  return (
    <>
      <header className={styles.head}>
        <Dot />
        <strong>{formatDistance(session?.distanceMeters ?? 0)}</strong>
        <span className={styles.state}>{state ? states[state] : awaited ? '等待定位' : '待开始'}</span>
      </header>
      <p className={styles.time}>
        时长 {formatDuration(session ? duration : 0)}
        {'  ·  '}均速 {averageSpeed(session?.distanceMeters ?? 0, duration).toFixed(1)} m/s
      </p>
    </>
  )
})

const Signal = observer(() => {
  const { exactPosition, fix } = currentLocation
  const isHeard = !recording.isSilent && !recording.awaited && !recording.closing
  // The last fix outlives the signal, so its numbers are dropped during silence, while the first
  // position is awaited and while the recording closes. The chips then show the unknown grade and
  // dashes.
  const measured = exactPosition && isHeard ? fix : undefined
  const { word, look } = gradeOf(measured?.accuracy)
  return (
    <ul className={styles.chips}>
      <Chip icon={<SatelliteDish />} label="GPS" value={word} look={look} />
      <Chip icon={<Target />} label="精度" value={metres(measured?.accuracy)} />
      <Chip icon={<Mountain />} label="GPS高度" value={metres(measured?.altitude)} />
    </ul>
  )
})

/**
 * Smaller is better, and the limits belong to the better grade: 8 m is still strong, 8.1 m is
 * fair, and 20.1 m is weak.
 */
function gradeOf(accuracy: number | undefined) {
  if (accuracy === undefined) return { word: '未知', look: styles.unknown }
  if (accuracy <= 8) return { word: '强', look: styles.good }
  return accuracy <= 20 ? { word: '中', look: styles.fair } : { word: '弱', look: styles.poor }
}

/**
 * Compares with undefined, so that an altitude of 0 is shown as 0.0m and not as a dash.
 */
const metres = (value: number | undefined) => (value === undefined ? dash : `${value.toFixed(1)}m`)

interface ChipProps {
  icon: ReactNode
  label: string
  value: string
  look?: string
}

const Chip = ({ icon, label, value, look = '' }: ChipProps) => (
  <li>
    {icon}
    {label} <b className={look}>{value}</b>
  </li>
)

/**
 * The start stays disabled while a first position is awaited, so it can't be asked for twice; the
 * cancel button stays usable.
 */
const Start = observer(({ track }: { track: LiveTrack }) => (
  <>
    <PanelButton
      label="开始记录"
      icon={<CirclePlay />}
      busy={recording.step.busy || recording.awaited !== undefined}
      onClick={recording.start}
    />
    <PanelButton label="取消" icon={<X />} onClick={track.close} />
  </>
))

/**
 * The keys make React replace the button when the recording is paused or resumed, instead of
 * relabelling the same one. HoldButton isn't disabled by busy, as pressing it again during the
 * finish must still reach recording.close. It keeps the handlers of its first render, so they
 * mustn't depend on later props.
 */
const Controls = observer(({ track }: { track: LiveTrack }) => {
  const { busy } = recording.step
  const paused = recording.session?.status === 'paused'
  return (
    <>
      {track.away && (
        <PanelButton label="回到我" icon={<LocateFixed />} onClick={track.camera.returnToUser} />
      )}
      {paused ? (
        <PanelButton key="resume" label="继续" icon={<Play />} busy={busy} onClick={recording.resume} />
      ) : (
        <PanelButton key="pause" label="暂停" icon={<Pause />} busy={busy} onClick={recording.pause} />
      )}
      <HoldButton icon={<CircleStop />} onHeld={finish} onAgain={recording.close} />
    </>
  )
})

/**
 * HoldButton shows its ending state until this promise settles, the opening of the playback page
 * included. When finish gives no track, no page is opened.
 */
async function finish() {
  const track = await recording.finish()
  if (track) await push(trackPlaybackPage, { sessionId: track.id })
}

interface PanelButtonProps {
  label: string
  icon: ReactNode
  busy?: boolean
  /**
   * Called without its object, so a method passed here must be bound.
   */
  onClick: () => unknown
}

const PanelButton = ({ label, icon, busy = false, onClick }: PanelButtonProps) => (
  <button type="button" className={styles.button} disabled={busy} onClick={() => void onClick()}>
    <span>{icon}</span>
    {label}
  </button>
)
