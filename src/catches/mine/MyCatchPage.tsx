/*
 * Puts the diary page together from one MyCatchModel, which owns the data and the navigation,
 * while the parts only draw and report presses. The totals stand outside the LoadView and take
 * home even while it is missing; the cards below wait for it. The calendar and the species come
 * from other answers, so they may fill in or appear later than the rest. A pull to refresh goes to
 * all of the model's loads at once, and the footer begins a new catch.
 */
import { CircleHelp } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { ChinaClockNote } from '../../common/controls/ChinaClockNote'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { WideButton } from '../../common/controls/WideButton'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { articlePage, helpArticles } from '../../community/pages'
import { push } from '../../navigation/stack'
import { UnsentCatches } from '../publish/UnsentCatches'
import { recordCatch } from '../recordCatch'
import { CatchTotals } from './CatchTotals'
import { bestCatchOf } from './catchHome'
import { HeaviestCatch } from './HeaviestCatch'
import { MyCatchModel } from './MyCatchModel'
import styles from './MyCatchPage.module.css'
import { OutingHeatMap } from './OutingHeatMap'
import { RecentCatches } from './RecentCatches'
import radar from './radar.svg'
import { SpeciesProgress } from './SpeciesProgress'

/** The angler's diary: what he has caught, where and on which days. */
export const MyCatchPage = observer(() => {
  const model = usePageModel(life => new MyCatchModel(life))
  return (
    <Page
      title="我的渔获"
      picture={radar}
      darkPicture
      actions={
        <HeaderAction label="帮助" onClick={() => push(articlePage, { articleId: helpArticles.catchPage })}>
          <CircleHelp />
        </HeaderAction>
      }
      footer={<WideButton onClick={() => recordCatch()}>+ 记录渔获</WideButton>}
      onRefresh={model.loads.refresh}
      bare
    >
      <CatchTotals home={model.home.value} onOpen={model.openTotal} />
      <ChinaClockNote />
      <UnsentCatches className={styles.unsent} onChoose={goOn => void goOn()} />
      <LoadView state={model.home}>
        {home => {
          // Undefined when there is no usable weight, for instance a maxWeight of 0. The card is
          // then left out and the recent catches come first. openBest works out the same best
          // catch again from the model's home, so the card needs to hand nothing back.
          const best = bestCatchOf(home)
          return (
            <CardColumn>
              {best && <HeaviestCatch best={best} onOpen={model.openBest} />}
              <RecentCatches catches={home.recent} onOpen={model.open} onOpenAll={model.openAll} />
              <OutingHeatMap calendar={model.calendar} slogan={model.slogan} />
              {model.species && <SpeciesProgress species={model.species} onOpen={model.openBook} />}
            </CardColumn>
          )
        }}
      </LoadView>
    </Page>
  )
})
