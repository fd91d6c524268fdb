import styles from './ViewfinderOverlay.module.css'

/** The brackets leave the round corners open. */
const corners = [0, 90, 180, 270]

/** Darkens all of a camera's picture but a square in its middle. Lies over its parent. */
export function ViewfinderOverlay({ colour = 'var(--primary)' }: { colour?: string }) {
  return (
    <div className={styles.overlay}>
      <svg className={styles.window} viewBox="0 0 270 270" overflow="visible" fill="none" stroke={colour}>
        <rect width="270" height="270" rx="12" strokeOpacity=".7" strokeWidth="1.2" />
        {corners.map(turn => (
          <path
            key={turn}
            d="M12 0h20M0 12v20"
            transform={`rotate(${turn} 135 135)`}
            strokeWidth="3"
            strokeLinecap="round"
          />
        ))}
      </svg>
    </div>
  )
}
