/*
 * Draws the thirty-day card of a water: a total, a curve by day and a share button for each
 * species, or an invitation to report a catch while there is too little to show. The name of the
 * chosen species is its only state. The corner menu and the share buttons both set it, and the
 * total, curve and marks all follow from the trend entry found under that name. If none is found,
 * they show all species.
 */
import { useMemo, useState } from 'react'
import { FirstCatchButton } from '../../catches/FirstCatchButton'
import { SoftCard } from '../../common/controls/cards'
import { ShareBar } from '../../common/drawings/ShareBar'
import type { MapPlace } from '../place'
import styles from './CatchTrendPanel.module.css'
import { CountChart } from './CountChart'
import { dailyCatches, dayLabel, type SpeciesTrend, totalOf } from './catchTrend'
import { NothingYet } from './NothingYet'
import { SpeciesMenu } from './SpeciesMenu'

/** With fewer species the curve would tell nothing yet. */
export const leastSpecies = 3

/**
 * Taken by position in the trend and starting over after ten, so the eleventh species (10 % 10 =
 * 0) has the colour of the first. Bar and percentage of a species use the same one.
 */
const colours = [
  ...['#1d4ed8', '#c2410c', '#166534', '#7c3aed', '#d97706'],
  ...['#dc2626', '#0891b2', '#65a30d', '#db2777', '#64748b'],
]

interface Props {
  trend: readonly SpeciesTrend[]
  place: MapPlace
}

/** What was caught on each of the last thirty days, of all species or of one. */
export const CatchTrendPanel = ({ trend, place }: Props) => {
  // Kept as a name, not as an entry, so that the choice carries over to the new objects of a
  // refreshed trend.
  const [chosenName, setChosenName] = useState('')
  const all = totalOf(trend)
  // The species may be missing after a refresh.
  const chosen = trend.find(({ fishName }) => fishName === chosenName)
  // The memo keeps the list the same between renders, which CountChart needs to avoid drawing
  // anew. It has to stay above the early return, since hooks must run in the same order each time.
  const days = useMemo(() => dailyCatches(chosen ? [chosen] : trend), [chosen, trend])
  // Two species with a total of 7 get the words for little data; a total of 0 gets those for none,
  // however many species are listed.
  if (trend.length < leastSpecies || all === 0) {
    return (
      <SoftCard title="30日渔获趋势">
        <NothingYet
          title={all > 0 ? '渔获数据还不多' : '暂无渔获数据'}
          hint="你在这里的每一次渔获，都将共同绘制出这里的鱼情曲线"
        >
          <div className={styles.sketch}>
            <i />
            <i />
            <i />
            <i />
            <i />
          </div>
          <FirstCatchButton label={all > 0 ? '发布渔获' : '贡献第一条数据'} place={place} />
        </NothingYet>
      </SoftCard>
    )
  }
  // The name is option key, button key and choice at once, so each may occur only once in the
  // trend.
  const options = [
    { key: '', name: '全部' },
    ...trend.map(({ fishName }) => ({ key: fishName, name: fishName })),
  ]
  // Shares are always counted against all species, even while one is chosen. Each is rounded by
  // itself, so three equal ones show 33% and add up to 99. Pressing the pressed button returns to
  // all. Inside the map, place is the position in the list and hides the prop of that name.
  return (
    <SoftCard
      title="30日渔获趋势"
      trailing={<SpeciesMenu options={options} chosen={chosen?.fishName ?? ''} onChoose={setChosenName} />}
    >
      <p className={styles.summary}>
        <span>
          共计渔获 <b>{chosen?.total ?? all}</b> 尾
        </span>
        {chosen?.bestDate && <span className={styles.best}>{dayLabel(chosen.bestDate)}最佳</span>}
      </p>
      <div className={styles.chart}>
        <CountChart points={days} />
      </div>
      <div className={styles.shares}>
        {trend.map(({ fishName, total }, place) => (
          <button
            key={fishName}
            type="button"
            aria-pressed={fishName === chosen?.fishName}
            onClick={() => setChosenName(fishName === chosen?.fishName ? '' : fishName)}
          >
            <b>{total}</b>
            <span>{fishName}</span>
            <ShareBar share={all > 0 ? total / all : 0} colour={colours[place % colours.length]} />
            <span style={{ color: colours[place % colours.length] }}>
              {all > 0 ? Math.round((total / all) * 100) : 0}%
            </span>
          </button>
        ))}
      </div>
    </SoftCard>
  )
}
