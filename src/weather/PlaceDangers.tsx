import { observer } from 'mobx-react-lite'
import { useEffect, useEffectEvent } from 'react'
import { halfHourOf } from '../base/chinaTime'
import { convertCoordinates, type Position } from '../base/coordinates'
import { runningTime } from '../common/minuteClock'
import { DangerStrip } from '../common/sky/DangerStrip'
import { latestDangers } from '../location/latestDangers'
import { fetchWeather } from './api'
import styles from './PlaceDangers.module.css'

/** Degrees, within which the weather is the same. */
const sameSky = 0.05

interface PlaceDangersProps {
  position: Position
  className?: string
}

/** The dangers of a place to which somebody goes, or where he is. */
export const PlaceDangers = observer(({ position, className = '' }: PlaceDangersProps) => {
  const halfHour = halfHourOf(new Date(runningTime()))
  const sky = [position.lat, position.lng].map(degrees => Math.round(degrees / sameSky))
  return (
    <div className={`${styles.dangers} ${className}`}>
      <Question key={[halfHour, ...sky].join()} position={position} />
      <DangerStrip dangers={latestDangers.at(position)} />
    </div>
  )
})

/** Asks the server anew each half hour, and when the user has gone on. */
function Question({ position }: { position: Position }) {
  const ask = useEffectEvent((signal: AbortSignal) => {
    fetchWeather({ position: convertCoordinates(position, 'gcj02') }, signal).catch(() => undefined)
  })
  useEffect(() => {
    const left = new AbortController()
    ask(left.signal)
    return () => left.abort()
  }, [])
  return null
}
