/*
 * Lists the catches of a water under a row of filters. The filters keep nothing themselves: they
 * call the model, which asks for a new list, and the body then picks its view from the load state,
 * the rows at hand and whether a filter is set.
 */
import { observer } from 'mobx-react-lite'
import { FirstCatchButton } from '../../catches/FirstCatchButton'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { LoadingShapes } from '../../common/loading/LoadingShapes'
import { LongList } from '../../common/loading/LongList'
import { EarlierNotice } from '../../common/loading/loadStateViews'
import { FailedView } from '../../common/loading/waitingViews'
import { isClosed } from '../closedTag'
import { type CatchOrder, catchOrders } from './areaCatches'
import { CatchCard } from './CatchCard'
import styles from './CatchesTab.module.css'
import { NothingYet } from './NothingYet'
import { SpeciesMenu } from './SpeciesMenu'
import type { TabProps } from './TabProps'

export const CatchesTab = observer(({ model, water }: TabProps) => {
  const { catches, shownCatches, isFiltered } = model
  // The filters stay while one is set, even with no rows. Otherwise a choice without results would
  // take away the means of undoing it.
  return (
    <>
      {(shownCatches.length > 0 || isFiltered) && <Filters model={model} water={water} />}
      {catches.since && <EarlierNotice since={catches.since} />}
      <Body model={model} water={water} />
    </>
  )
})

const Filters = observer(({ model, water }: TabProps) => {
  const { order, fishId = '' } = model.filter
  // Offered from the detail of the water, not from the rows, so choosing one species does not
  // shrink the menu.
  const species = water.species.map(({ fishId: key, fishName: name }) => ({ key, name }))
  // The menu needs a key for all species, while the model's filter has undefined for it. The key
  // is turned back on choosing, because isFiltered compares with undefined.
  return (
    <div className={styles.filters}>
      <ChoiceChips>
        {(Object.entries(catchOrders) as [CatchOrder, string][]).map(([each, label]) => (
          <ChoiceChip key={each} chosen={each === order} onChoose={() => model.order(each)}>
            {label}
          </ChoiceChip>
        ))}
      </ChoiceChips>
      <SpeciesMenu
        options={[{ key: '', name: '全部鱼种' }, ...species]}
        chosen={fishId}
        onChoose={id => model.onlySpecies(id || undefined)}
      />
    </div>
  )
})

const Body = observer(({ model, water }: TabProps) => {
  const { catches, shownCatches, isFiltered } = model
  // Checked first, so a failure is shown even when rows from before are still at hand.
  if (catches.status === 'failed') return <FailedView message={catches.message} retry={catches.reload} />
  const isWaiting = catches.status === 'loading'
  // After a change of filter these are still the earlier rows, marked as busy until the new ones
  // arrive.
  if (shownCatches.length > 0) {
    return (
      <div className={styles.list} aria-busy={isWaiting}>
        <LongList items={shownCatches}>
          {each => <CatchCard key={each.id} shown={each} onOpen={() => model.openCatch(each.id)} />}
        </LongList>
      </div>
    )
  }
  // Reached only without rows, so the placeholder shapes never replace a list.
  if (isWaiting) return <LoadingShapes shape="rows" />
  if (isFiltered) return <NothingYet title="没有符合条件的渔获" hint="换一个鱼种或排序看看" />
  // Without rows, filter or pending load the water has no catches to show. Only an open one gets
  // the button for a first catch.
  const closed = isClosed(water)
  return (
    <NothingYet closed={closed} title="暂无渔获记录" hint="成为第一个在此水域分享渔获的钓友">
      {!closed && <FirstCatchButton label="成为开拓者" place={model.place} />}
    </NothingYet>
  )
})
