import { SoftCard } from '../../common/controls/cards'
import styles from './DataNotes.module.css'

/** Where a station's figures come from, and how to read them. */
export const DataNotes = ({ lines }: { lines: string[] }) => (
  <SoftCard title="数据说明">
    <ul className={styles.lines}>
      {lines.map(line => (
        <li key={line}>{line}</li>
      ))}
    </ul>
  </SoftCard>
)
