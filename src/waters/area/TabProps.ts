import type { WaterTabsModel } from './WaterTabsModel'
import type { WaterDetail } from './waterDetail'

/** What the body of each tab is drawn from. */
export interface TabProps {
  model: WaterTabsModel
  water: WaterDetail
}
