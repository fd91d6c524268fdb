/*
 * Shows the tab bar of a water and the body of the chosen tab; the model holds the choice.
 */
import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { Tabs } from '../../common/controls/Tabs'
import { AnalysisTab } from './AnalysisTab'
import { CatchesTab } from './CatchesTab'
import { HotSpotsTab } from './HotSpotsTab'
import type { TabProps } from './TabProps'
import styles from './WaterTabs.module.css'
import { type WaterTab, waterTabs } from './WaterTabsModel'

/**
 * The Record type makes a tab without a body a compile error.
 */
const bodies: Record<WaterTab, ComponentType<TabProps>> = {
  spots: HotSpotsTab,
  catches: CatchesTab,
  analytics: AnalysisTab,
}

export const WaterTabs = observer(({ model, water }: TabProps) => {
  // Only this body is mounted. Switching drops its local state, but the loaded data stay in the
  // model.
  const Body = bodies[model.chosen]
  return (
    <section className={styles.tabs}>
      <Tabs tabs={waterTabs} chosen={model.chosen} onChoose={model.choose} />
      <div className={styles.body}>
        <Body model={model} water={water} />
      </div>
    </section>
  )
})
