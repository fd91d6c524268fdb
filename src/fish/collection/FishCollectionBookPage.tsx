/*
 * Shows the species book: a header with the level and its counters, then a grid of common and a
 * grid of rare species. The model loads the book, LoadView hands the value to the render function,
 * and header and grids are drawn from that one value, so their figures belong together. A tap goes
 * from SpeciesCard through onOpen up to the model's open, which picks the next page.
 */
import { CircleHelp, Lock } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { Photo } from '../../common/controls/PhotoTile'
import { levelText } from '../../common/format'
import { absoluteImageUrl, thumbnailUrl200 } from '../../common/imageUrl'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { articlePage, helpArticles } from '../../community/pages'
import { push } from '../../navigation/stack'
import { type CollectedSpecies, type CollectionBook, levelOf, levelTitles } from './collectionBook'
import deepWater from './deepWater.svg'
import { FishCollectionBookModel } from './FishCollectionBookModel'
import styles from './FishCollectionBookPage.module.css'
import { LevelBadge } from './LevelBadge'

/** Which species the user has caught, which he still misses, and the level that this earns. */
export const FishCollectionBookPage = observer(() => {
  const { book, open } = usePageModel(life => new FishCollectionBookModel(life))
  return (
    <Page
      title="我的鱼种图鉴"
      picture={deepWater}
      darkPicture
      actions={
        <HeaderAction
          label="帮助"
          onClick={() => push(articlePage, { articleId: helpArticles.collectionBook })}
        >
          <CircleHelp />
        </HeaderAction>
      }
      onRefresh={book.refresh}
      bare
    >
      <LoadView state={book}>
        {found => (
          <>
            <Level book={found} />
            <CardColumn>
              <SpeciesGrid
                title="常见鱼种"
                collected={found.commonCollected}
                species={found.common}
                onOpen={open}
              />
              <SpeciesGrid
                title="稀有鱼种"
                collected={found.rareCollected}
                species={found.rare}
                onOpen={open}
              />
            </CardColumn>
          </>
        )}
      </LoadView>
    </Page>
  )
})

/**
 * The level is worked out by levelOf rather than told by the server: 16 of 40 species give level 3
 * with 12 more needed. At the highest level needed is missing, so the title of a next level is
 * read just where there is one. The common total falls back to the length of the list when the
 * server's figure is 0 or absent.
 */
function Level({ book }: { book: CollectionBook }) {
  const { level, needed } = levelOf(book)
  return (
    <header className={styles.level}>
      <LevelBadge level={level} />
      <h2>
        <span className={styles.rank}>{levelText(level)}</span> {levelTitles[level]}
      </h2>
      <p>
        {needed === undefined
          ? '已达最高等级'
          : `再发现 ${needed} 个新鱼种，即可晋级 ${levelText(level + 1)} 「${levelTitles[level + 1]}」`}
      </p>
      <dl className={styles.counters}>
        <div>
          <dt>常见鱼种</dt>
          <dd>
            <b>{book.commonCollected}</b>/{book.commonTotal || book.common.length}
          </dd>
        </div>
        <div>
          <dt>稀有鱼种</dt>
          <dd>
            <b>{book.rareCollected}</b>
            <small>种</small>
          </dd>
        </div>
      </dl>
    </header>
  )
}

/**
 * The number collected is the server's own count; it is not derived from the unlocked entries in
 * species.
 */
interface GridProps {
  title: string
  collected: number
  species: CollectedSpecies[]
  onOpen: (species: CollectedSpecies) => void
}

/**
 * For an empty list the expression is false, which React draws as nothing, so the card vanishes
 * together with its title. The ids serve as keys because the reader has already dropped repeated
 * species within a list.
 */
const SpeciesGrid = ({ title, collected, species, onOpen }: GridProps) =>
  species.length > 0 && (
    <SoftCard title={title} trailing={`${collected}/${species.length}`}>
      <div className={styles.grid}>
        {species.map(each => (
          <SpeciesCard key={each.fish.id} species={each} onOpen={() => onOpen(each)} />
        ))}
      </div>
    </SoftCard>
  )

/**
 * A caught species shows how often it was caught, provided that this is above 0; a missing one
 * shows a lock and, where known, the place at which others caught it. Comparing num with 0 gives a
 * boolean, so React does not print a stray 0.
 */
const SpeciesCard = ({ species, onOpen }: { species: CollectedSpecies; onOpen: () => void }) => {
  const { unlock, num, recentAddress, fish } = species
  return (
    <button type="button" className={`${styles.species} ${unlock ? '' : styles.missing}`} onClick={onOpen}>
      <span className={styles.picture}>
        <Photo address={thumbnailUrl200(absoluteImageUrl(fish.fishImage))} />
      </span>
      <span className={styles.name}>{fish.fishName}</span>
      {unlock && num > 0 && <span className={styles.count}>{num}</span>}
      {!unlock && <Lock className={styles.lock} aria-label="未解锁" />}
      {!unlock && recentAddress && <span className={styles.seen}>{recentAddress}可见</span>}
    </button>
  )
}
