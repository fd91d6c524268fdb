import { LocateFixed, Route } from 'lucide-react'
import type { ComponentType, ReactNode } from 'react'
import type { Position } from '../../base/coordinates'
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

/** In which the coordinates beside it are told. */
export const SystemChip = ({ position }: { position: Position }) => (
  <span>
    <LocateFixed />
    {position.system.toUpperCase()}
  </span>
)

/** In the system of the map that the place is seen on; other values follow. */
export const PositionValues = ({ position, others }: { position: Position; others?: Values }) => (
  <PlaceValues values={{ 纬度: position.lat.toFixed(6), 经度: position.lng.toFixed(6), ...others }} />
)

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
