/*
 * Shows the search for places on the map: a pinned bar and filter chips, and below them either the
 * history or the results. One MapSearchModel is made for the page and handed to each part, which
 * reads it and sends taps and typing back to it. What stands in the field and what has been asked
 * are two values: chips and results hang on `query`, so while that is empty the history shows,
 * whatever is being typed.
 */
import { observer } from 'mobx-react-lite'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { Page } from '../../common/controls/Page'
import { SearchField } from '../../common/controls/SearchField'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { placeKey } from '../../waters/place'
import { MapSearchModel } from './MapSearchModel'
import styles from './MapSearchPage.module.css'
import { markerResult } from './ownMarkers'
import { SearchHistory } from './SearchHistory'
import { SearchResultRow } from './SearchResultRow'

/** Finds places by name; closes with the one that was picked. */
export const MapSearchPage = observer(() => {
  const model = usePageModel(life => new MapSearchModel(life))
  return (
    <Page
      title="地图搜索"
      pinned={
        <>
          <SearchBar model={model} />
          <TypeChips model={model} />
        </>
      }
    >
      {model.query ? <Results model={model} /> : <SearchHistory model={model} />}
    </Page>
  )
})

const SearchBar = observer(({ model }: { model: MapSearchModel }) => (
  <div className={styles.bar}>
    <SearchField
      autoFocus
      value={model.fieldText}
      hintText="搜索水域、钓点、钓场、渔具店..."
      onChanged={text => model.onSearchTextChanged(text)}
      onSubmitted={() => model.runMapSearch()}
    />
    <button type="button" className={styles.search} onClick={() => model.runMapSearch()}>
      搜索
    </button>
  </div>
))

/**
 * A count is compared with undefined, not tested for truth, so a group with nothing in it still
 * shows " (0)", while one without a count shows its label alone.
 */
const TypeChips = observer(({ model }: { model: MapSearchModel }) => {
  // Shown before the answer comes, which would otherwise push everything down.
  if (!model.query) return null
  return (
    <div className={styles.types}>
      <ChoiceChips>
        {model.typeGroups.map(({ type, label, count }) => (
          <ChoiceChip key={type} chosen={type === model.selectedType} onChoose={() => model.selectType(type)}>
            {label}
            {count !== undefined && ` (${count})`}
          </ChoiceChip>
        ))}
      </ChoiceChips>
    </div>
  )
})

/**
 * The user's own markers stand outside LoadView, so they don't depend on how the request goes.
 * "Nothing found" needs both sums to be empty: 0 places and 2 own markers still go to FoundPlaces,
 * whose list is then empty below the markers.
 */
const Results = observer(({ model }: { model: MapSearchModel }) => (
  <div className={styles.results}>
    <OwnMarkers model={model} />
    {model.isTooShort && model.ownMarkers.length === 0 && <EmptyView text="最少需要两个字符" />}
    <LoadView state={model.found} shape="rows">
      {found =>
        found.length + model.ownMarkers.length === 0 ? (
          <EmptyView text="没有搜索到相关结果" />
        ) : (
          <FoundPlaces model={model} />
        )
      }
    </LoadView>
  </div>
))

const OwnMarkers = observer(({ model }: { model: MapSearchModel }) => {
  const { ownMarkers, shownMarkers, selectedType } = model
  // With 12 fitting markers of which 3 are shown, the button offers the other 9. It appears only
  // under the filter 'all'.
  const others = ownMarkers.length - shownMarkers.length
  return (
    <>
      <LongList items={shownMarkers}>
        {marker => {
          // The row and the pick share this one result, so the page gets just what was drawn.
          const result = markerResult(marker)
          return <SearchResultRow key={marker.id} result={result} onPick={() => model.pick(result)} />
        }}
      </LongList>
      {selectedType === 'all' && others > 0 && (
        <button type="button" className={styles.others} onClick={model.showAllMarkers}>
          还有 {others} 个标记
        </button>
      )}
    </>
  )
})

/**
 * Rows are keyed by placeKey and not by id, since a result may come with an empty id and several
 * such rows would clash.
 */
const FoundPlaces = observer(({ model }: { model: MapSearchModel }) => (
  <LongList items={model.filteredResults}>
    {result => <SearchResultRow key={placeKey(result)} result={result} onPick={() => model.pick(result)} />}
  </LongList>
))
