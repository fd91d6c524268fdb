/*
 * Draws the main screen: the tabs opened so far and the bar that switches between them. A tab is
 * mounted at its first visit and then only hidden. Each gets its own `PageLife`, fed from that of
 * the main screen, so that coming back and the back key reach just the tab in front.
 */
import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useMemo } from 'react'
import { PageLife, PageLifeProvider, usePageLife, usePageModel } from '../../common/PageLife'
import { PageContent } from '../../navigation/PageContent'
import { requireSignIn } from '../../navigation/requireSignIn'
import { MainModel } from './MainModel'
import styles from './MainScreen.module.css'
import { type MainTab, mainTabs } from './mainTabs'
import { prepareForNoNetwork } from './prepareForNoNetwork'
import { TabBar } from './TabBar'
import { tabPage } from './tabPages'

export const MainScreen = observer(() => {
  const model = usePageModel(life => new MainModel(life, () => requireSignIn({ quiet: true })))
  const life = usePageLife()
  useEffect(() => prepareForNoNetwork(life), [life])
  return (
    <div className={styles.main}>
      {mainTabs
        .filter(tab => model.visited.includes(tab))
        .map(tab => (
          <Tab key={tab} tab={tab} model={model} />
        ))}
      <TabBar current={model.currentTab} onTap={model.tapTab} />
    </div>
  )
})

const Tab = observer(({ tab, model }: { tab: MainTab; model: MainModel }) => {
  const mainLife = usePageLife()
  const active = model.currentTab === tab
  // Kept across redraws, as a new life would register with the main screen again.
  const life = useMemo(() => tabLife(mainLife, () => model.currentTab === tab), [mainLife, model, tab])

  const { handle, props } = tabPage(tab, model)
  // `inert` keeps taps and focus away from a hidden tab, which is still mounted.
  return (
    <section className={`${styles.tab} ${styles[tab]} ${active ? '' : styles.hidden}`} inert={!active}>
      <PageLifeProvider value={life}>
        <PageContent handle={handle} props={props} inTab />
      </PageLifeProvider>
    </section>
  )
})

/** Each tab's page has a `PageLife` of its own, which lasts as long as the main screen. */
function tabLife(mainLife: PageLife, active: () => boolean): PageLife {
  // Takes `active` as a function, because the callbacks below run later and must ask for the tab
  // of that moment.
  const life = new PageLife()
  const showAgain = () => active() && life.showAgain()
  mainLife.onShownAgain(showAgain)
  mainLife.onBack(() => active() && life.handleBack())
  // Runs on a change of tab, not at the start. Going from map to fish refreshes fish; for map
  // `active` is false by then, so nothing happens.
  mainLife.onEnd(reaction(active, showAgain))
  mainLife.onEnd(() => life.end())
  return life
}
