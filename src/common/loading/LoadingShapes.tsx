import styles from './LoadingShapes.module.css'

/** What the content will look like: cards with figures, or rows with a picture each. */
export type Shape = 'cards' | 'rows'

const counts: Record<Shape, number> = { cards: 3, rows: 6 }

/** Grey shapes in place of content that loads, so that nothing jumps when it is there. */
export const LoadingShapes = ({ shape = 'cards' }: { shape?: Shape }) => (
  <div className={`${styles.shapes} ${styles[shape]}`} role="status" aria-busy aria-label="加载中">
    {Array.from({ length: counts[shape] }, (_, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
      <div key={index} className={styles.shape}>
        <i />
        <i />
        <i />
      </div>
    ))}
  </div>
)
