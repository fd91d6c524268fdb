/*
 * Holds the bodies of three tabs about a species: its profile, its baits and the catches others
 * made of it. The first two draw straight from the species detail, while the third follows the
 * catches list on the model and redraws as that changes. Each has its own view for when there is
 * nothing to show.
 */
import { observer } from 'mobx-react-lite'
import { catchDetailPage } from '../../catches/pages'
import { PhotoTile } from '../../common/controls/PhotoTile'
import { LoadingShapes } from '../../common/loading/LoadingShapes'
import { EmptyView, PagedView } from '../../common/loading/loadStateViews'
import { push } from '../../navigation/stack'
import { type FishDetail, isProtected, measureText } from '../fishDetail'
import type { FishDictionaryModel } from './FishDictionaryModel'
import styles from './SpeciesTabs.module.css'

/**
 * Shared by the tab bodies so that they can be used interchangeably; each takes only the part it
 * needs.
 */
export interface SpeciesProps {
  fish: FishDetail
  model: FishDictionaryModel
}

/** How the species lives; what is not known has no row. */
export function SpeciesProfile({ fish }: SpeciesProps) {
  const { maximumLength, maximumWeight, optimalTemperature } = fish
  // Units are added only where there is a value, else a row would read "undefined cm". A length of
  // 35 reads "35.0 cm" and 35.5 reads "35.5 cm"; 0 counts as unknown.
  const rows: [label: string, value: string | undefined][] = [
    ['活动水层', fish.activeWaterLayer],
    ['最大体长', maximumLength ? `${measureText(maximumLength)} cm` : undefined],
    ['最大体重', maximumWeight ? `${measureText(maximumWeight)} kg` : undefined],
    ['适宜温度', optimalTemperature && `${optimalTemperature}℃`],
    ['栖息地', fish.habitat],
    ['地理分布', fish.geographicalDistribution],
    ['食性', fish.diet],
    ['繁殖习性', fish.reproductiveHabits],
    ['生长速度', fish.growthRate],
    ['寿命', fish.lifespan],
  ]
  // Drops undefined and empty texts alike, and keeps the order above.
  const known = rows.filter(([, value]) => value)
  if (known.length === 0) return <EmptyView />
  return (
    <dl className={styles.profile}>
      {known.map(([label, value]) => (
        <div key={label}>
          <dt>{label}：</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

export function Baits({ fish }: SpeciesProps) {
  const baits = fish.fishingRelated?.baitSelection ?? []
  // The request not to fish appears only in place of an empty list; without protection, undefined
  // leaves EmptyView to its own text.
  if (baits.length === 0) return <EmptyView text={isProtected(fish) ? '保护鱼类，请勿垂钓' : undefined} />
  return (
    <ul className={styles.baits}>
      {baits.map(bait => (
        <li key={bait}>{bait}</li>
      ))}
    </ul>
  )
}

/** What others have caught of it. */
export const SpeciesCatches = observer(({ model }: SpeciesProps) => {
  const { catches } = model
  // The model may have no catches list yet. That differs from a list that turned out empty, for
  // which PagedView has its own text.
  if (!catches) return <LoadingShapes shape="rows" />
  // The tile is given seconds, so the milliseconds of getTime are divided by 1000; a catch without
  // a time passes undefined on.
  return (
    <div className={styles.catches}>
      <PagedView inGrid list={catches} empty="暂无渔获" end="没有更多了">
        {({ id, photo = '', createTime }) => (
          <PhotoTile
            key={id}
            address={photo}
            label="查看渔获"
            takenAt={createTime && createTime.getTime() / 1000}
            onClick={() => push(catchDetailPage, { id })}
          />
        )}
      </PagedView>
    </div>
  )
})
