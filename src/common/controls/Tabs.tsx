import { tick } from '../../platform/haptics'
import styles from './Tabs.module.css'

interface Props<T extends string> {
  /** Their labels, from left to right. */
  tabs: Readonly<Record<T, string>>
  chosen: T
  onChoose: (tab: T) => void
  /** How much is waiting behind a tab. */
  counts?: Partial<Record<T, number>>
}

/** One of them is open; what it shows stands below. */
export const Tabs = <T extends string>({ tabs, chosen, onChoose, counts }: Props<T>) => (
  <div className={styles.tabs} role="tablist">
    {(Object.entries(tabs) as [T, string][]).map(([tab, label]) => (
      <button
        key={tab}
        type="button"
        role="tab"
        aria-selected={tab === chosen}
        onClick={() => {
          tick()
          onChoose(tab)
        }}
      >
        {label}
        {counts?.[tab] ? <span className={styles.count}>{counts[tab]}</span> : null}
      </button>
    ))}
  </div>
)
