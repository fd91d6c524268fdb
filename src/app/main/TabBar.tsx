/*
 * Draws the row of tabs at which the main screen is switched. It holds no state: the caller says
 * which tab is current and learns of each tap by `onTap`, even of one on the current tab.
 */
import { type MainTab, mainTabs, tabLabels } from './mainTabs'
import styles from './TabBar.module.css'
import { TabIcon } from './TabIcon'

export function TabBar({ current, onTap }: { current: MainTab; onTap: (tab: MainTab) => void }) {
  return (
    <nav className={styles.bar}>
      {mainTabs.map(tab => (
        <button
          key={tab}
          type="button"
          className={`${styles.item} ${tab === current ? styles.current : ''}`}
          aria-current={tab === current ? 'page' : undefined}
          onClick={() => onTap(tab)}
        >
          <TabIcon tab={tab} active={tab === current} />
          {tabLabels[tab]}
        </button>
      ))}
    </nav>
  )
}
