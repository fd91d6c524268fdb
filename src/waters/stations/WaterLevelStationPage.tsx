/*
 * Shows how high a river or reservoir stands, how that changed, and what it means for fishing.
 * WaterLevelModel loads the station and its basin neighbours; PlacePage hands the loaded level to
 * the cards below, which turn it into words with the helpers of waterLevel. The daily change
 * drives the trend, the alert and the advice alike. Closure, flood warnings and dangers near in
 * time take precedence over any advice on where to stand.
 */
import { Clock, Fish, MapPin, Minus, TrendingDown, TrendingUp, TriangleAlert, Waves } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { CSSProperties } from 'react'
import { hourMs } from '../../base/chinaTime'
import { CardColumn, LabelValueRow, SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay, withYear } from '../../common/days'
import { dash } from '../../common/format'
import { runningTime } from '../../common/minuteClock'
import { usePageModel } from '../../common/PageLife'
import { formatRelativeTime } from '../../common/timeAgo'
import { isOpen, type Stretch } from '../../shared/sky/judgement'
import { closedWords, NothingYet } from '../area/NothingYet'
import { isClosed } from '../closedTag'
import { PlacePage } from '../PlacePage'
import type { MapPlace } from '../place'
import { DataNotes } from './DataNotes'
import { NamedValues } from './NamedValues'
import { firstDays, PeriodChips, yearDays } from './PeriodChips'
import { WaterLevelChart } from './StationChart'
import { WaterLevelModel } from './WaterLevelModel'
import styles from './WaterLevelStationPage.module.css'
import {
  fishingAdviceFor,
  floodWarning,
  formatLevel,
  levelRange,
  levelReadings,
  risenSince,
  type WaterLevelDetail,
  waterLevelAlert,
  waterLevelTrend,
  whyNoAdvice,
} from './waterLevel'

/** How high a river or a reservoir stands, and what that means for fishing. */
export const WaterLevelStationPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new WaterLevelModel(life, place))
  // The title falls back for an empty name as well as a missing one.
  const { station } = model
  return (
    <PlacePage
      place={station}
      title={station.name || '水位详情'}
      dangers={station.dangers}
      onRefresh={model.loads.refresh}
      without={['review']}
    >
      {level => (
        <CardColumn>
          <CurrentLevel level={level} />
          <Alert change={level.currentDiffHigh} />
          <LevelHistory level={level} model={model} />
          <Advice level={level} dangers={station.dangers} />
          <BasinStations model={model} />
          <DataNotes lines={notes(level.source)} />
        </CardColumn>
      )}
    </PlacePage>
  )
})

/** @param source missing where the national network tells them itself */
const notes = (source = '全国水雨情信息系统') => [
  `数据来源: ${source}`,
  '更新频率: 每日更新(08:00)',
  '日变幅: 与前一日同期对比的水位变化',
]

/**
 * The keys are also the type of WayIcon's way, so a new direction needs its icon here first.
 */
const wayIcons = { up: TrendingUp, down: TrendingDown, level: Minus }

function WayIcon({ way }: { way: keyof typeof wayIcons }) {
  // The looked-up component needs a capitalised name, since JSX takes a lower-case one for an HTML
  // tag.
  const Icon = wayIcons[way]
  return <Icon />
}

function CurrentLevel({ level }: { level: WaterLevelDetail }) {
  const { addv, hnnm, tm, currentHigh, currentDiffHigh: change } = level
  // When the water may have risen since the reading, risenSince replaces the computed trend with
  // its word, colour and icon. The measured change is still shown beside it, with a plus sign when
  // it is above 0; a fall brings its own minus, and 0 has no sign.
  const { label, colour, way } = level.mayHaveRisen ? risenSince : waterLevelTrend(change)
  // Missing and empty parts are dropped before joining, so a single part stands without a dot and
  // none at all hides the line.
  const place = [addv, hnnm].filter(Boolean).join(' · ')
  return (
    <section className={styles.current} style={{ '--tone': colour } as CSSProperties}>
      <p className={styles.facts}>
        {place && (
          <span>
            <MapPin /> {place}
          </span>
        )}
        {tm && (
          <span>
            <Clock /> {formatDay(tm, withYear(tm, 'MM-dd HH:mm'))}（{formatRelativeTime(tm.getTime() / 1000)}
            ）
          </span>
        )}
      </p>
      <div className={styles.figures}>
        <p>
          当前水位
          <ValueWithUnit className={styles.level} value={formatLevel(currentHigh)} unit="m" />
        </p>
        <p>
          日变幅
          <ValueWithUnit
            className={styles.level}
            value={`${change !== undefined && change > 0 ? '+' : ''}${formatLevel(change)}`}
            unit="m"
          />
        </p>
        <span className={styles.trend}>
          <WayIcon way={way} />
          {label}
        </span>
      </div>
    </section>
  )
}

/**
 * Judges the same daily change that CurrentLevel shows; where waterLevelAlert finds nothing to
 * say, no section is drawn.
 */
function Alert({ change }: { change?: number }) {
  const alert = waterLevelAlert(change)
  if (!alert) return null
  return (
    <section className={styles.alert} style={{ background: alert.background, color: alert.text }}>
      <TriangleAlert />
      <div>
        <strong>{alert.title}</strong>
        <p>{alert.message}</p>
      </div>
    </section>
  )
}

/**
 * The first entry matches the period the model starts with, and the last one is what switches the
 * chart to months.
 */
const periods = [
  { days: firstDays, label: '7天' },
  { days: 30, label: '30天' },
  { days: yearDays, label: '一年' },
]

const LevelHistory = observer(({ level, model }: { level: WaterLevelDetail; model: WaterLevelModel }) => {
  // The detail is the load that the chips move. Its subject tells which period the curve covers:
  // 365 days give month names below, 7 or 30 give days. The smallest, largest and mean level are
  // taken from the loaded answer, not worked out from the readings here.
  const { detail, place } = model.station
  return (
    <SoftCard title="水位变化趋势" className={styles.history}>
      <PeriodChips history={detail} station={place.id} periods={periods} />
      <WaterLevelChart readings={levelReadings(level)} yearly={detail.subject?.days === yearDays} />
      <h3>近期统计数据</h3>
      <NamedValues
        values={[
          { label: '最小值', value: formatLevel(level.minHigh), unit: 'm' },
          { label: '最大值', value: formatLevel(level.maxHigh), unit: 'm' },
          { label: '平均值', value: formatLevel(level.avgHigh), unit: 'm' },
          { label: '波动', value: levelRange(level), unit: 'm' },
        ]}
      />
    </SoftCard>
  )
})

/**
 * Rising water is the one case in which the two kinds differ: on a river it is a reason to keep
 * off the low bank, on a lake a chance to fish the flooded shallows.
 */
const risingTexts = {
  river: '水流急，岸边随时会被淹没，不要下河滩，也不要站在低处。',
  lake: '新淹没区域食物丰富，鱼儿会游到浅水区觅食，是垂钓的好时机。涨水初期鱼口特别好。',
}

/**
 * The literal types kept by the const assertion let each way go to WayIcon; widened to string,
 * they would not compile.
 */
const effectsOn = (water: keyof typeof risingTexts) =>
  [
    {
      way: 'up',
      title: '水位上涨时',
      text: risingTexts[water],
    },
    {
      way: 'down',
      title: '水位下降时',
      text: '鱼类向深水区转移，应选择深水区、大坝附近垂钓。退水时鱼类警惕性高。',
    },
    {
      way: 'level',
      title: '水位稳定时',
      text: '鱼类活动规律正常，是最适合垂钓的时期。稳定的水位让鱼类有固定的觅食路线。',
    },
  ] as const

/**
 * Its props are whatever fishingAdviceFor returns, so the two can't drift apart unnoticed by the
 * compiler.
 */
const WhereAndHow = ({ spots, method, bait }: ReturnType<typeof fishingAdviceFor>) => (
  <SoftCard icon={Fish} title="当前垂钓建议" className={styles.texts}>
    <LabelValueRow label="推荐钓点" value={spots} />
    <LabelValueRow label="钓法建议" value={method} />
    <LabelValueRow label="饵料选择" value={bait} />
  </SoftCard>
)

interface AdviceProps {
  level: WaterLevelDetail
  dangers: readonly Stretch[]
}

/**
 * Passes several gates before it gives advice. A closed water, a flood warning or another reason
 * against advice shows its words instead of both cards. Then the shore must be open for the whole
 * coming hour, at 14:20 until 15:20, or nothing is drawn here.
 */
const Advice = observer(({ level, dangers }: AdviceProps) => {
  // The order decides which words win: closure first, then flood, then whyNoAdvice, which is asked
  // only when floodWarning returns null or undefined.
  const warning = isClosed(level) ? closedWords : (floodWarning(level) ?? whyNoAdvice(level))
  if (warning) {
    return (
      <SoftCard>
        <NothingYet {...warning} />
      </SoftCard>
    )
  }
  // Nobody is told where to stand while he should not be there.
  if (!isOpen(dangers, 'shore', new Date(runningTime()), new Date(runningTime() + hourMs))) return null
  // An unknown change gives a hint to look at the water first, whereas 0 is a known change and
  // gets advice. The general effects follow in both cases, with the river's text for type code 1
  // and the lake's for any other or missing code.
  const { currentDiffHigh: change } = level
  return (
    <>
      {change === undefined ? (
        <SoftCard>
          <NothingYet title="水位未知" hint="到了水边先看水势，再选钓位" />
        </SoftCard>
      ) : (
        <WhereAndHow {...fishingAdviceFor(change)} />
      )}
      <SoftCard icon={Waves} title="水位变化对垂钓的影响" className={styles.texts}>
        {effectsOn(level.typeCode === 1 ? 'river' : 'lake').map(({ way, title, text }) => (
          <div key={title}>
            <h3>
              <WayIcon way={way} /> {title}
            </h3>
            <p>{text}</p>
          </div>
        ))}
      </SoftCard>
    </>
  )
})

/**
 * Loaded apart from the station, so the rest of the page doesn't wait for it.
 */
const BasinStations = observer(({ model }: { model: WaterLevelModel }) => {
  const { value: stations = [] } = model.basinStations
  // No value yet and an empty list look the same here: the card is left out, heading included.
  if (stations.length === 0) return null
  return (
    <SoftCard title="同流域站点">
      <div className={styles.stations}>
        {stations.map(station => (
          <button key={station.code} type="button" onClick={() => model.openBasinStation(station)}>
            {station.name ?? dash}
          </button>
        ))}
      </div>
    </SoftCard>
  )
})
