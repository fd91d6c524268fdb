/*
 * Shows the statistics of a water's catches: the share of each species, a chart by month and a
 * ranking of the heaviest fish. LoadView hands the loaded statistics to the function inside it. If
 * all three lists are empty, one placeholder replaces the cards; otherwise all three cards show,
 * and an empty one says so itself. Names lead to the fish dictionary and ranked catches to their
 * own page through the model.
 */
import { observer } from 'mobx-react-lite'
import { estimateMark } from '../../caught/catchSummary'
import { SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay } from '../../common/days'
import { dash } from '../../common/format'
import { imageUrl500 } from '../../common/imageUrl'
import { LoadView } from '../../common/loading/loadStateViews'
import { openFishDictionaryPage } from '../../fish/pages'
import styles from './AnalysisTab.module.css'
import type { AreaCatchStatistics, TopWeightCatch } from './areaCatches'
import { CountChart } from './CountChart'
import { NothingYet } from './NothingYet'
import type { TabProps } from './TabProps'
import type { WaterDetail } from './waterDetail'

/**
 * The ranking keeps the order of `heaviest` and numbers it from 1, so the list must arrive sorted.
 * A catch without an id takes its place in the list as key.
 */
export const AnalysisTab = observer(({ model, water }: TabProps) => (
  <LoadView state={model.statistics}>
    {({ species, months, heaviest }) =>
      species.length + months.length + heaviest.length > 0 ? (
        <>
          <SoftCard title="近30天鱼种分布">
            {species.length > 0 ? (
              <SpeciesShares species={species} known={water.species} />
            ) : (
              <Empty text="暂无鱼种分布数据" />
            )}
          </SoftCard>
          <SoftCard title="月度渔获数量">
            {months.length > 0 ? (
              <div className={styles.chart}>
                <CountChart points={months} />
              </div>
            ) : (
              <Empty text="暂无月度出钓数据" />
            )}
          </SoftCard>
          <SoftCard title="大物记录榜">
            {heaviest.length > 0 ? (
              heaviest.map((each, place) => (
                <TopCatchRow key={each.id ?? place} shown={each} rank={place + 1} onOpen={model.openCatch} />
              ))
            ) : (
              <Empty text="暂无大物记录" />
            )}
          </SoftCard>
        </>
      ) : (
        <NothingYet title="暂无数据分析" hint="有了渔获记录，这里会显示鱼种、月份和大物" />
      )
    }
  </LoadView>
))

const Empty = ({ text }: { text: string }) => <p className={styles.empty}>{text}</p>

/** Each bar's colours, from left to right. */
const gradients = [
  ...['#3b82f6, #60a5fa', '#f97316, #fb923c', '#10b981, #34d399', '#8b5cf6, #a78bfa', '#f59e0b, #fbbf24'],
  ...['#ef4444, #f87171', '#06b6d4, #67e8f9', '#84cc16, #a3e635', '#f97316, #fdba74', '#6b7280, #9ca3af'],
]

/**
 * The statistics name a species but the dictionary is opened by id, so the water's own species are
 * passed along to look the id up.
 */
interface SpeciesSharesProps {
  species: AreaCatchStatistics['species']
  /** With their ids. */
  known: WaterDetail['species']
}

/**
 * Names serve both as keys and for finding the id, so each may occur only once in `species`. A
 * name that the water doesn't list opens the dictionary with undefined as id.
 */
const SpeciesShares = ({ species, known }: SpeciesSharesProps) => {
  // The whole is the sum of the totals listed, so the shares are relative to these species alone.
  const all = species.reduce((sum, { total }) => sum + total, 0)
  return (
    <ul className={styles.shares}>
      {species.map(({ fishName, total }, place) => {
        // Totals of 5, 3 and 1 give 56, 33 and 11. As each is rounded by itself, the sum may miss
        // 100: three equal totals give 33 each, 99 together. The check keeps a sum of 0 from
        // yielding NaN as a width.
        const percent = all > 0 ? Math.round((total / all) * 100) : 0
        // Colours go by position, not by species, and start again after the tenth, so the eleventh
        // bar looks like the first.
        const background = `linear-gradient(90deg, ${gradients[place % gradients.length]})`
        return (
          <li key={fishName}>
            <button
              type="button"
              className={styles.name}
              onClick={() => openFishDictionaryPage(known.find(each => each.fishName === fishName)?.fishId)}
            >
              {fishName}
            </button>
            <span className={styles.track}>
              <i style={{ width: `${percent}%`, background }} />
              {percent}%
            </span>
          </li>
        )
      })}
    </ul>
  )
}

interface TopCatchRowProps {
  shown: TopWeightCatch
  rank: number
  onOpen: (id: string) => void
}

/**
 * Without an id there is no page to open, so the row is disabled; the check in onClick also
 * narrows the type for onOpen. A missing weight becomes a dash, and a missing time the text for
 * unknown.
 */
const TopCatchRow = ({ shown, rank, onOpen }: TopCatchRowProps) => {
  const { id, fishName, weight, nickName, fishTime, photo } = shown
  return (
    <button type="button" className={styles.top} disabled={!id} onClick={() => id && onOpen(id)}>
      <b className={styles.rank}>{rank}</b>
      <span className={styles.photo}>
        <Photo address={imageUrl500(photo ?? '')} />
      </span>
      <span className={styles.who}>
        <b>{fishName}</b>
        {nickName}
      </span>
      <span className={styles.weight}>
        <ValueWithUnit
          className={styles.kilograms}
          mark={estimateMark(shown.isWeightEstimated)}
          value={weight ?? dash}
          unit="公斤"
        />
        {fishTime ? formatDay(fishTime, 'yyyy-MM-dd') : '未知时间'}
      </span>
    </button>
  )
}
