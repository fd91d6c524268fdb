import { Search, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { Page } from '../../common/controls/Page'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../navigation/PageLife'
import { MapSearchModel } from './MapSearchModel'
import styles from './MapSearchPage.module.css'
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
    <AppTextField
      className={styles.field}
      autoFocus
      inputMode="search"
      value={model.fieldText}
      hintText="搜索水域、钓点、钓场、渔具店..."
      onChanged={text => model.onSearchTextChanged(text)}
      onSubmitted={() => model.runMapSearch()}
      leading={<Search className={styles.icon} />}
      trailing={
        model.fieldText && (
          <button type="button" aria-label="清除" onClick={() => model.onSearchTextChanged('')}>
            <X className={styles.icon} />
          </button>
        )
      }
    />
    <button type="button" className={styles.search} onClick={() => model.runMapSearch()}>
      搜索
    </button>
  </div>
))

const TypeChips = observer(({ model }: { model: MapSearchModel }) => {
  if (!model.found.value?.length) return null
  return (
    <div className={styles.types}>
      <ChoiceChips>
        {model.typeGroups.map(({ type, label, count }) => (
          <ChoiceChip key={type} chosen={type === model.selectedType} onChoose={() => model.selectType(type)}>
            {label} ({count})
          </ChoiceChip>
        ))}
      </ChoiceChips>
    </div>
  )
})

const Results = ({ model }: { model: MapSearchModel }) => (
  <LoadView state={model.found} shape="rows">
    {found => (found.length === 0 ? <EmptyView text="没有搜索到相关结果" /> : <FoundPlaces model={model} />)}
  </LoadView>
)

const FoundPlaces = observer(({ model }: { model: MapSearchModel }) => (
  <div className={styles.results}>
    <LongList items={model.filteredResults}>
      {result => (
        <SearchResultRow
          key={`${result.type}.${result.id}`}
          result={result}
          onPick={() => model.pick(result)}
        />
      )}
    </LongList>
  </div>
))
