import { makeModel } from '../../base/model'
import { oneOf } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
import { homeMap } from '../../map/homeMap'
import { pressToLeave } from '../../navigation/leaving'
import { pageStack } from '../../navigation/stack'
import { reportRetentionEvent } from '../../net/usageLog'
import { carryOver } from '../../store/carriedOver'
import { type MainTab, mainTabs } from './mainTabs'

export class MainModel {
  currentTab: MainTab = carryOver('tab', oneOf(...mainTabs), () => this.currentTab) ?? 'map'
  /** The tabs that were opened so far; each stays alive from then on. */
  visited: MainTab[] = [...new Set<MainTab>(['map', this.currentTab])]

  constructor(
    private readonly life: PageLife,
    /** Whether somebody is signed in, after the login page if need be. */
    private readonly requireSignIn: () => Promise<boolean>,
  ) {
    makeModel<this, 'requireSignIn'>(this, { requireSignIn: false })
    reportRetentionEvent('main_enter', '进入主页面')
    this.reportView('init')
    life.onBack(() => this.back())
    homeMap.heldBy(life, () => this.showMap())
  }

  async tapTab(tab: MainTab) {
    if (tab === 'fish' && !(await this.requireSignIn())) return
    this.selectTab(tab, 'tab_click')
  }

  selectTab(tab: MainTab, source: string) {
    if (!this.life.open || tab === this.currentTab) return
    this.currentTab = tab
    if (!this.visited.includes(tab)) this.visited.push(tab)
    this.reportView(source)
  }

  /** Closes the pages above the main screen. The usage log counts a tool that needs the map as a tap on its tab. */
  private showMap() {
    pageStack.closeAbove(this.life)
    this.selectTab('map', 'tab_click')
  }

  /** From another tab it goes to the map; there a second press soon after the first leaves the app. */
  back(now = Date.now()): boolean {
    if (this.currentTab === 'map') pressToLeave(now)
    else this.selectTab('map', 'back')
    return true
  }

  private reportView(source: string) {
    reportRetentionEvent('main_tab_view', `tab=${this.currentTab}|source=${source}`)
  }
}
