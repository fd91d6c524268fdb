import { LocateFixed, Route } from 'lucide-react'
import type { ComponentType, ReactNode } from 'react'
import { convertCoordinates, type Position } from '../../base/coordinates'
import { Distance } from './Distance'
import styles from './placeSheet.module.css'

/** What the sheets of places on the map are made of, one below the other. */
export const PlaceSheet = ({ children }: { children: ReactNode }) => (
  <div className={styles.sheet}>{children}</div>
)

export const PlaceHead = ({
  picture,
  title,
  subtitle,
}: {
  picture: ReactNode
  title: string
  subtitle?: string
}) => (
  <header className={styles.head}>
    <span className={styles.picture}>{picture}</span>
    <div className={styles.names}>
      <h2>{title}</h2>
      {subtitle && <p>{subtitle}</p>}
    </div>
  </header>
)

/** What the user should know of the place before all else, and what he can do about it. */
export const PlaceNotice = ({ text, action, run }: { text: string; action?: string; run?: () => void }) => (
  <p className={styles.notice}>
    {text}
    {run && (
      <button type="button" onClick={run}>
        {action}
      </button>
    )}
  </p>
)

/** Short facts, each with its icon. */
export const PlaceChips = ({ children }: { children: ReactNode }) => (
  <div className={styles.chips}>{children}</div>
)

/** How far the user has to go. */
export const WayThere = ({ metres }: { metres?: number }) =>
  metres === undefined ? '未知' : <Distance metres={metres} />

export const DistanceChip = ({ metres }: { metres?: number }) => (
  <span>
    <Route />
    距离 <WayThere metres={metres} />
  </span>
)

/** The system of all coordinates that people read, and read out for another device: that of the satellites. */
export const SystemChip = () => (
  <span>
    <LocateFixed />
    WGS84
  </span>
)

/** Other values follow. */
export function PositionValues({ position, others }: { position: Position; others?: Values }) {
  const { lat, lng } = convertCoordinates(position, 'wgs84')
  return <PlaceValues values={{ 纬度: lat.toFixed(6), 经度: lng.toFixed(6), ...others }} />
}

type Values = Record<string, ReactNode>

/** Figures by their names, two in a row. */
export const PlaceValues = ({ values }: { values: Values }) => (
  <dl className={styles.values}>
    {Object.entries(values).map(([label, value]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
)

interface PlaceAction {
  title: string
  icon: ComponentType
  run: () => unknown
  look?: 'main' | 'danger'
}

/** The last row: what can be done at the place. */
export const PlaceActions = ({ actions }: { actions: readonly PlaceAction[] }) => (
  <div className={styles.actions}>
    {actions.map(({ title, icon: Icon, run, look }) => (
      <button key={title} type="button" className={look && styles[look]} onClick={run}>
        <Icon />
        {title}
      </button>
    ))}
  </div>
)
