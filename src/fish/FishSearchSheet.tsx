/*
 * Lets the user pick a species, either from tiles or from search results. While nothing is
 * searched for, the sheet shows what the photo may be, the usual species and those caught nearby;
 * a search subject replaces the tiles with rows. A tapped tile goes to onChoose and then closes
 * the sheet. A protected species among the results opens its dictionary page instead and is not
 * chosen.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { SearchField } from '../common/controls/SearchField'
import { EmptyView, LoadView } from '../common/loading/loadStateViews'
import { usePageLife } from '../common/PageLife'
import { BottomSheet } from '../common/popups/BottomSheet'
import { FishEncyclopediaModel } from './FishEncyclopediaModel'
import { FishPicture } from './FishPicture'
import { FishRow } from './FishRow'
import styles from './FishSearchSheet.module.css'
import { isProtected } from './fishDetail'
import type { CaughtFish } from './fishEntries'
import { openFishDictionaryPage } from './pages'
import { WarningNote } from './WarningNote'

/**
 * The three lists may be left out; Search then treats them as empty, and their tiles don't appear.
 */
interface Choices {
  /** What the photo may show, the likeliest first. */
  seen?: readonly CaughtFish[]
  /** What the user has caught, which stands before what is looked up most. */
  own?: readonly CaughtFish[]
  /** What is caught nearby. */
  nearby?: readonly CaughtFish[]
  /** Gets the species that was tapped; then the sheet closes. */
  onChoose: (fish: CaughtFish) => void
  onClose: () => void
}

/** Picks the species of a catch, from a few or by its name. */
export const FishSearchSheet = ({ visible, ...choices }: Choices & { visible: boolean }) => (
  <BottomSheet visible={visible} onClose={choices.onClose}>
    <Search {...choices} />
  </BottomSheet>
)

/**
 * The search rows depend on found.subject rather than on the text, so the tiles stay while the
 * user is still typing a first name. If nothing is found but the name has a warning, the warning
 * stands alone without the empty view.
 */
const Search = observer(({ seen = [], own = [], nearby = [], onChoose, onClose }: Choices) => {
  const life = usePageLife()
  // The initializer runs once for each mounted Search, so redraws keep the same model and with it
  // the typed text.
  const [{ search, dictionary }] = useState(() => new FishEncyclopediaModel(life))
  // The user's own species are taken out of the hot ones first, otherwise they would show up twice
  // in the joined list. Until the dictionary is there, the hot list is empty.
  const hot = without(own, dictionary.value?.hot ?? [])
  // The last one is for whatever isn't here.
  const usual = [...[...own, ...hot.slice(0, -1)].slice(0, mostUsual - 1), ...hot.slice(-1)]
  // The caller gets the fish before the sheet is told to close.
  const choose = (fish: CaughtFish) => {
    onChoose(fish)
    onClose()
  }
  return (
    <div className={styles.sheet}>
      <div className={styles.bar}>
        <SearchField
          hintText="搜索鱼种"
          value={search.text}
          onChanged={search.type}
          onSubmitted={search.submit}
        />
        <button type="button" className={styles.cancel} onClick={onClose}>
          取消
        </button>
      </div>
      <div className={styles.choices}>
        {search.warning && <WarningNote>{search.warning}</WarningNote>}
        {search.found.subject === undefined ? (
          <>
            <Tiles title="照片上可能是" fish={seen} onChoose={choose} />
            <Tiles title="热门鱼种" fish={usual} onChoose={choose} />
            <Tiles title="周边流行鱼种" fish={without(usual, nearby)} onChoose={choose} />
          </>
        ) : (
          <LoadView state={search.found} shape="rows">
            {found =>
              found.length > 0 ? (
                <>
                  <h3 className={styles.heading}>搜索结果</h3>
                  {found.map(fish => (
                    <FishRow
                      key={fish.fishId}
                      fish={fish}
                      onClick={() => (isProtected(fish) ? openFishDictionaryPage(fish.fishId) : choose(fish))}
                    />
                  ))}
                </>
              ) : (
                !search.warning && (
                  <EmptyView text="未找到相关鱼种">
                    <p className={styles.hint}>您可以选择其他热门鱼种或换个名字试试</p>
                  </EmptyView>
                )
              )
            }
          </LoadView>
        )}
      </div>
    </div>
  )
})

/**
 * The last hot species keeps a place of its own within this number. With 3 own and 20 other hot
 * species, the first 11 places take the 3 and 8 hot ones, and the twelfth takes the last hot one.
 */
const mostUsual = 12

/** Each species is offered once. */
const without = (known: readonly CaughtFish[], fish: readonly CaughtFish[]) =>
  fish.filter(({ fishId }) => !known.some(each => each.fishId === fishId))

interface TilesProps {
  title: string
  fish: readonly CaughtFish[]
  onChoose: (fish: CaughtFish) => void
}

/**
 * An empty list draws nothing, not even its heading, so callers need no check of their own.
 */
function Tiles({ title, fish, onChoose }: TilesProps) {
  if (fish.length === 0) return null
  return (
    <section>
      <h3 className={styles.heading}>{title}</h3>
      <div className={styles.tiles}>
        {fish.map(each => (
          <button key={each.fishId} type="button" className={styles.tile} onClick={() => onChoose(each)}>
            <FishPicture image={each.fishImage} />
            <span>{each.fishName}</span>
          </button>
        ))}
      </div>
    </section>
  )
}
