import styles from './EndMarks.module.css'

interface Point {
  x: number
  y: number
}

export interface EndMarksProps {
  /** Pixels on the map. */
  start: Point
  end: Point
  labels: readonly [start: string, end: string]
}

/** The start and the end of a track, each with its name above. Who came back has the start's name below. */
export function EndMarks({ start, end, labels: [startLabel, endLabel] }: EndMarksProps) {
  const meet = Math.abs(start.x - end.x) < 48 && Math.abs(start.y - end.y) < 30
  return (
    <>
      <Mark point={start} label={startLabel} kind="start" below={meet && start.y >= end.y - 1} />
      <Mark point={end} label={endLabel} kind="end" below={meet && start.y < end.y - 1} />
    </>
  )
}

interface MarkProps {
  point: Point
  label: string
  kind: 'start' | 'end'
  below: boolean
}

const Mark = ({ point: { x, y }, label, kind, below }: MarkProps) => (
  <div className={`${styles.mark} ${styles[kind]}`} style={{ translate: `${x}px ${y}px` }}>
    <i />
    <span className={below ? styles.below : ''}>{label}</span>
  </div>
)
