import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { tick } from '../../platform/haptics'
import { AnalysisTab } from './AnalysisTab'
import { CatchesTab } from './CatchesTab'
import { HotSpotsTab } from './HotSpotsTab'
import type { TabProps } from './TabProps'
import styles from './WaterTabs.module.css'
import { type WaterTab, waterTabs } from './WaterTabsModel'

const bodies: Record<WaterTab, ComponentType<TabProps>> = {
  spots: HotSpotsTab,
  catches: CatchesTab,
  analytics: AnalysisTab,
}

export const WaterTabs = observer(({ model, water }: TabProps) => {
  const Body = bodies[model.chosen]
  return (
    <section>
      <div className={styles.tabs} role="tablist">
        {(Object.entries(waterTabs) as [WaterTab, string][]).map(([tab, label]) => (
          <button
            key={tab}
            type="button"
            role="tab"
            aria-selected={tab === model.chosen}
            onClick={() => {
              tick()
              model.choose(tab)
            }}
          >
            {label}
          </button>
        ))}
      </div>
      <div className={styles.body}>
        <Body model={model} water={water} />
      </div>
    </section>
  )
})
