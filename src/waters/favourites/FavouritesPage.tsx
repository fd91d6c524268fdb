/*
 * Shows the user's favourite places as a list that can be searched, narrowed by type and sorted.
 * One FavouritesModel, made with the life of the page, is shared by the components here: Filters
 * writes the keyword, type and sort order into it, and Favourites draws the visibleFavourites that
 * come back. The filters are pinned only while places holds at least one entry, so an empty
 * collection shows none. The header button and the page's own onRefresh run the same refresh.
 */
import { RotateCw } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { SearchField } from '../../common/controls/SearchField'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { placeKey } from '../place'
import { FavouriteRow } from './FavouriteRow'
import { FavouritesModel } from './FavouritesModel'
import styles from './FavouritesPage.module.css'

export const FavouritesPage = observer(({ picking = false }: { picking?: boolean }) => {
  // The page looks the same with or without picking; only the model is told, and a tap on a row
  // goes to its choose.
  const model = usePageModel(life => new FavouritesModel(life, picking))
  const refresh = () => model.places.refresh()
  return (
    <Page
      title="我的收藏"
      actions={
        <HeaderAction label="刷新" onClick={refresh}>
          <RotateCw className={styles.refresh} />
        </HeaderAction>
      }
      pinned={model.places.value?.length ? <Filters model={model} /> : undefined}
      onRefresh={refresh}
    >
      <LoadView state={model.places} shape="rows">
        {() => <Favourites model={model} />}
      </LoadView>
    </Page>
  )
})

/**
 * It observes for itself, because LoadView calls the function that holds it outside the page's own
 * render, where reads of the model would not be tracked for the page.
 */
const Favourites = observer(({ model }: { model: FavouritesModel }) => {
  // The list is also empty when places has entries but none is visible, say 5 favourites and a
  // keyword that fits none. The hint on how to add one then stays away, as it is meant for a
  // collection without any.
  if (model.visibleFavourites.length === 0) {
    return (
      <EmptyView text="暂无收藏数据">
        {!model.places.value?.length && (
          <p className={styles.caption}>在地图上点开一个地点，点“收藏”，它就会出现在这里</p>
        )}
      </EmptyView>
    )
  }
  return (
    <div className={styles.list}>
      <LongList items={model.visibleFavourites}>
        {place => (
          <FavouriteRow
            key={placeKey(place)}
            place={place}
            distance={model.distanceTo(place)}
            onClick={() => model.choose(place)}
          />
        )}
      </LongList>
    </div>
  )
})

/**
 * The chips for sorting are there only while an exact position is known. The sort order itself
 * stays in the model when they vanish.
 */
const Filters = observer(({ model }: { model: FavouritesModel }) => (
  <div className={styles.filters}>
    <SearchField value={model.keyword} hintText="搜索名称、分类" onChanged={model.setKeyword} />
    <ChoiceChips>
      {model.categories.map(({ type, label, count }) => (
        <ChoiceChip key={type} chosen={type === model.selectedType} onChoose={() => model.selectType(type)}>
          {label} {count}
        </ChoiceChip>
      ))}
    </ChoiceChips>
    {currentLocation.exactPosition && (
      <ChoiceChips>
        <span className={styles.caption}>排序</span>
        <ChoiceChip chosen={model.sort === 'time'} onChoose={() => model.sortBy('time')}>
          按时间
        </ChoiceChip>
        <ChoiceChip chosen={model.sort === 'distance'} onChoose={() => model.sortBy('distance')}>
          按距离
        </ChoiceChip>
      </ChoiceChips>
    )}
  </div>
))
