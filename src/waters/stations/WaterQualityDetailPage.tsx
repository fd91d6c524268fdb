/*
 * Draws the page of one water quality station: a card with its class and state, sections of
 * indicator cards, and notes on the data. The model made for the page holds the station, and
 * PlacePage hands the station itself to the function that draws the cards. Indicator cards get the
 * model instead, read their value from it, and send a tap back to it to open the history.
 */
import {
  Atom,
  Bubbles,
  ChevronRight,
  Clock,
  Dna,
  Droplet,
  FlaskConical,
  Info,
  Leaf,
  type LucideIcon,
  MapPin,
  Microscope,
  TestTube,
  Thermometer,
  Wind,
  Zap,
} from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { CardColumn, LabelValueRow, SectionHeading, SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay, withYear } from '../../common/days'
import { usePageModel } from '../../common/PageLife'
import { PlacePage } from '../PlacePage'
import type { MapPlace } from '../place'
import { DataNotes } from './DataNotes'
import { ToneTag } from './ToneTag'
import styles from './WaterQualityDetailPage.module.css'
import { WaterQualityModel } from './WaterQualityModel'
import {
  type IndicatorKey,
  indicatorSections,
  indicators,
  noValue,
  qualityClass,
  stationState,
  type WaterQualityStation,
} from './waterQuality'

/** How clean a water is, as a station measures it every four hours. */
export const WaterQualityDetailPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new WaterQualityModel(life, place))
  // Until the station has a name, or when that name is empty, the title is a general one. A
  // station without a source leaves the argument of notes undefined, which brings in its default,
  // the national network.
  return (
    <PlacePage
      place={model.station}
      title={model.station.name || '水质详情'}
      onRefresh={model.station.loads.refresh}
      without={['review']}
    >
      {station => (
        <CardColumn>
          <StateCard station={station} />
          <p className={styles.hint}>
            <Info />
            点击参数卡片查看历史数据
            <small>可查看7天、30天、1年的数据变化趋势</small>
          </p>
          {indicatorSections.map(({ title, keys }) => (
            <section key={title}>
              <SectionHeading title={title} />
              <div className={styles.indicators}>
                {keys.map(key => (
                  <IndicatorCard key={key} indicator={key} model={model} />
                ))}
              </div>
            </section>
          ))}
          <DataNotes lines={notes(station.source)} />
        </CardColumn>
      )}
    </PlacePage>
  )
})

/** @param source missing where the national network tells them itself */
const notes = (source = '国家地表水水质自动监测系统') => [
  `数据来源：${source}`,
  '监测频率：每4小时更新一次',
  '水质评价标准：《地表水环境质量标准》(GB 3838-2002)',
  '"*" 表示该指标未参与水质评价',
  '"--" 表示数据暂时无法获取',
]

function StateCard({ station }: { station: WaterQualityStation }) {
  const { province, basin, waterQualityRecord: latest } = station
  // Without a record both calls still answer with the label "--" and no colour, so the card keeps
  // its rows and only the time is left out.
  const { label, colour } = qualityClass(latest?.quality)
  const state = stationState(latest)
  // Missing or empty parts drop out before joining, so a province alone gets no stray dot, and
  // with neither the text is empty and its row isn't drawn.
  const place = [province, basin].filter(Boolean).join(' · ')
  return (
    <SoftCard>
      <div className={styles.head}>
        <strong className={styles.class}>
          <span className={styles.dot} style={{ background: colour }} />
          {label} 水质
        </strong>
        {latest?.detectionTime && (
          <span className={styles.fact}>
            <Clock />
            {formatDay(latest.detectionTime, withYear(latest.detectionTime, 'MM-dd HH:mm'))}
          </span>
        )}
      </div>
      {place && (
        <p className={styles.fact}>
          <MapPin />
          {place}
        </p>
      )}
      <div className={styles.state}>
        <LabelValueRow label="站点状态" value={<ToneTag colour={state.colour}>{state.label}</ToneTag>} />
        <LabelValueRow label="水质类别" value={label} />
        <LabelValueRow label="监测频率" value="4小时" />
      </div>
    </SoftCard>
  )
}

/**
 * The Record type demands an icon for every key, so a new indicator doesn't compile until it has
 * one here.
 */
const indicatorIcons: Record<IndicatorKey, LucideIcon> = {
  temperature: Thermometer,
  ph: FlaskConical,
  oxygen: Wind,
  conductivity: Zap,
  turbid: Droplet,
  permanganate: TestTube,
  ammoniaNitrogen: Microscope,
  phosphorus: Atom,
  nitrogen: Dna,
  chlorophyll: Leaf,
  algaeDensity: Bubbles,
}

const IndicatorCard = observer(
  ({ indicator, model }: { indicator: IndicatorKey; model: WaterQualityModel }) => {
    const { label, unit } = indicators[indicator]
    const Icon = indicatorIcons[indicator]
    const value = model.valueText(indicator)
    // Zero counts as known, since it is formatted as "0.00". Only a card with a value gets both
    // the arrow and the tap, so that none promises a history it won't open.
    const known = value !== noValue
    return (
      <SoftCard className={styles.indicator} onClick={known ? () => model.openHistory(indicator) : undefined}>
        <span className={styles.label}>
          <Icon />
          {label}
          {known && <ChevronRight className={styles.onwards} />}
        </span>
        <ValueWithUnit className={styles.value} value={value} unit={unit} />
      </SoftCard>
    )
  },
)
