/*
 * Maps a tab of the main screen to the page it shows and the arguments for it. `content` checks
 * that the two fit together and then drops their exact type, so that pages with different
 * arguments can be returned as one type.
 */
import { userCenterPage } from '../../account/pages'
import { fishingIndexPage } from '../../fish/pages'
import { homeMapPage } from '../../home/pages'
import type { PageHandle } from '../../navigation/page'
import { weatherPage } from '../../weather/pages'
import { toolboxPage } from '../toolbox/pages'
import type { MainModel } from './MainModel'
import type { MainTab } from './mainTabs'

interface TabContent {
  handle: PageHandle<never, unknown>
  props: object
}

/**
 * The cast is sound only because `props` was checked against this very handle in the call.
 */
const content = <Props extends object>(handle: PageHandle<Props, unknown>, props: Props): TabContent => ({
  handle: handle as never,
  props,
})

/** What each tab shows; a page loads at the first visit of its tab. */
export function tabPage(tab: MainTab, model: MainModel): TabContent {
  switch (tab) {
    case 'map':
      return content(homeMapPage, {})
    case 'toolbox':
      return content(toolboxPage, { inTab: true })
    case 'weather':
      return content(weatherPage, { inTab: true })
    case 'fish':
      return content(fishingIndexPage, { inTab: true })
    case 'mine':
      return content(userCenterPage, { inTab: true, openToolbox: () => void model.tapTab('toolbox') })
  }
}
