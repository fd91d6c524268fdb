import styles from './Figures.module.css'

interface Figure {
  label: string
  value: string
  unit?: string
}

/** Figures side by side, each below its name. */
export const Figures = ({ figures }: { figures: Figure[] }) => (
  <dl className={styles.row}>
    {figures.map(({ label, value, unit }) => (
      <div key={label} className={styles.figure}>
        <dt>{label}</dt>
        <dd>
          {value} {unit && <small>{unit}</small>}
        </dd>
      </div>
    ))}
  </dl>
)
