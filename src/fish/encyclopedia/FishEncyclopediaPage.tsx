/*
 * Shows the species encyclopedia with a search field pinned on top. The page has two faces: the
 * popular and complete lists of the dictionary, or the search results as soon as the search has a
 * subject. Both are fed by one page model, and ending the search brings the lists back. A warning
 * from the search stands above either of them. Taps on a species lead to its dictionary page by
 * its id.
 */
import { ChevronRight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { Page } from '../../common/controls/Page'
import { Photo } from '../../common/controls/PhotoTile'
import { SearchField } from '../../common/controls/SearchField'
import { absoluteImageUrl, imageUrl500 } from '../../common/imageUrl'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { FishEncyclopediaModel } from '../FishEncyclopediaModel'
import { FishRow } from '../FishRow'
import type { FishSearch } from '../FishSearch'
import type { FishDictEntry, FishDictionary } from '../fishEntries'
import { openFishDictionaryPage } from '../pages'
import { WarningNote } from '../WarningNote'
import styles from './FishEncyclopediaPage.module.css'

/** Every species that the server knows: first those that are looked up most. */
export const FishEncyclopediaPage = observer(() => {
  const { search, dictionary } = usePageModel(life => new FishEncyclopediaModel(life))
  // What counts is the subject searched for, not the text in the field: typing alone does not
  // replace the lists unless the search takes the text up.
  const isSearching = search.found.subject !== undefined
  // Pulling to refresh reloads the dictionary, so it is switched off while results cover it.
  return (
    <Page
      title="鱼种百科"
      onRefresh={isSearching ? undefined : dictionary.refresh}
      pinned={
        <div className={styles.search}>
          <SearchField
            hintText="搜索鱼种"
            value={search.text}
            onChanged={search.setText}
            onSubmitted={search.submit}
          />
        </div>
      }
    >
      {search.warning && <WarningNote>{search.warning}</WarningNote>}
      {isSearching ? (
        <Results search={search} />
      ) : (
        <LoadView state={dictionary}>{found => <Lists dictionary={found} />}</LoadView>
      )}
    </Page>
  )
})

/**
 * Watches the search itself, so that new results redraw this part. The button ends the search and
 * with it the subject that keeps this view on the page.
 */
const Results = observer(({ search }: { search: FishSearch }) => (
  <>
    <header className={styles.found}>
      <h2>搜索结果</h2>
      <button type="button" onClick={search.end}>
        返回首页
      </button>
    </header>
    <LoadView state={search.found} shape="rows">
      {found => {
        // Entries that stand for no single species have no page to open. They are removed before
        // the count, so a search that finds nothing else counts as empty.
        const shown = found.filter(({ hasPage }) => hasPage)
        // The page already shows the search warning above, so the hint to try another keyword
        // would only contradict it; false draws nothing.
        if (shown.length === 0) return !search.warning && <EmptyView text="暂无相关鱼种，换个关键词试试吧~" />
        return shown.map(fish => <FishRow key={fish.fishId} fish={fish} onClick={() => open(fish)} />)
      }}
    </LoadView>
  </>
))

/**
 * Navigation goes by id, while fishId serves as the React key. The reader looks for the two under
 * the same pair of field names but in opposite order, so they may differ when the server sends
 * both.
 */
const open = ({ id }: FishDictEntry) => openFishDictionaryPage(id)

/**
 * The popular section is left out when the server names none, whereas the complete list keeps its
 * heading and says that it is empty. The complete list can be long and therefore goes through
 * LongList instead of a plain map.
 */
const Lists = ({ dictionary: { hot, all } }: { dictionary: FishDictionary }) => (
  <>
    {hot.length > 0 && (
      <section>
        <h2 className={styles.heading}>热门鱼种</h2>
        <div className={styles.hot}>
          {hot
            .filter(({ hasPage }) => hasPage)
            .map(fish => (
              <button key={fish.fishId} type="button" className={styles.card} onClick={() => open(fish)}>
                <Picture fish={fish} />
                <strong>{fish.fishName}</strong>
              </button>
            ))}
        </div>
      </section>
    )}
    <h2 className={styles.heading}>全部鱼种</h2>
    {all.length === 0 ? (
      <EmptyView text="暂无鱼种数据" />
    ) : (
      <>
        <LongList items={all}>{fish => <SpeciesCard key={fish.fishId} fish={fish} />}</LongList>
        <p className={styles.end}>没有更多了~</p>
      </>
    )}
  </>
)

function SpeciesCard({ fish }: { fish: FishDictEntry }) {
  // Unknown ranks are empty strings here, so trim removes the space that is left over: "鲤形目"
  // without a family stays "鲤形目", and two unknown ranks give '' and no line at all.
  const classification = `${fish.classifyMu} ${fish.classifyKe}`.trim()
  // At most three common names are shown, the first ones in the order of the entry.
  return (
    <button type="button" className={`${styles.card} ${styles.wide}`} onClick={() => open(fish)}>
      <Picture fish={fish} />
      <span className={styles.texts}>
        <strong>{fish.fishName}</strong>
        {classification && <small>{classification}</small>}
        {fish.localCommonNames.slice(0, 3).map(name => (
          <i key={name}>{name}</i>
        ))}
      </span>
      <ChevronRight className={styles.forward} />
    </button>
  )
}

/**
 * The address is made absolute first, and only then turned into that of the smaller picture.
 */
const Picture = ({ fish }: { fish: FishDictEntry }) => (
  <span className={styles.picture}>
    <Photo address={imageUrl500(absoluteImageUrl(fish.fishImage))} />
  </span>
)
