import { ArrowDownToLine, Lightbulb, MoonStar, Sunrise, Sunset, Telescope } from 'lucide-react'
import { type ComponentType, type CSSProperties, useMemo } from 'react'
import { InfoChip } from '../../common/controls/cards'
import { clockText } from '../../common/days'
import { dash } from '../../common/format'
import { moonTerms } from '../terms'
import { MoonCalendar } from './MoonCalendar'
import styles from './MoonDetail.module.css'
import { MoonPicture } from './MoonPicture'
import { type MoonDay, moonDayOf, moonPhaseTip } from './moonDay'

interface Props {
  date: Date
  latitude?: number
  longitude?: number
}

export function MoonDetail({ date, latitude, longitude }: Props) {
  const moon = useMemo(() => moonDayOf(date, latitude, longitude), [date, latitude, longitude])
  return (
    <div className={styles.detail}>
      <PhaseCard moon={moon} />
      <DistanceCard moon={moon} />
      <section className={`${styles.card} ${styles.tip}`}>
        <span>
          <Lightbulb />
        </span>
        <div>
          <h2>专家提示</h2>
          <p>{moonPhaseTip(moon.phaseName)}</p>
        </div>
      </section>
      <TimesCard moon={moon} date={date} />
      <MoonCalendar />
    </div>
  )
}

function PhaseCard({ moon }: { moon: MoonDay }) {
  const { fraction, age, phaseName } = moon
  return (
    <section className={styles.phase}>
      <MoonPicture fraction={fraction} age={age} size={180} />
      <dl>
        <div>
          <dt>月龄</dt>
          <dd>{age.toFixed(0)} 天</dd>
          <Term term="moonAge" label="月龄说明" />
        </div>
        <div className={styles.lit}>
          <dt>光照率</dt>
          <dd>{(fraction * 100).toFixed(1)}%</dd>
          <Term term="illumination" label="光照率说明" />
        </div>
      </dl>
      <h2>{phaseName}</h2>
      <Term term="moonPhase" label="月相说明" />
    </section>
  )
}

const Term = ({ term, label }: { term: keyof typeof moonTerms; label: string }) => (
  <InfoChip label={label} title={moonTerms[term].title} explanation={moonTerms[term].text} />
)

function DistanceCard({ moon }: { moon: MoonDay }) {
  const kilometres = moon.distanceKm === undefined ? dash : Math.round(moon.distanceKm).toLocaleString('en')
  return (
    <section className={styles.card}>
      <h2>距离地球</h2>
      <p className={styles.distance}>
        {kilometres} <small>千米</small>
      </p>
      <dl className={styles.position}>
        <div>
          <dt>月亮高度</dt>
          <dd>{moon.altitude === undefined ? dash : `${moon.altitude.toFixed(2)}°`}</dd>
        </div>
        <div>
          <dt>方位角</dt>
          <dd>{moon.azimuth === undefined ? dash : `${moon.azimuth.toFixed(1)}° ${moon.direction}`}</dd>
        </div>
      </dl>
    </section>
  )
}

function TimesCard({ moon, date }: { moon: MoonDay; date: Date }) {
  const { rise, set, upperTransit, lowerTransit } = moon
  const apart = upperTransit && lowerTransit ? durationText(upperTransit, lowerTransit) : undefined
  return (
    <section className={styles.card}>
      <h2>
        <MoonStar />
        天文时刻
      </h2>
      <div className={styles.times}>
        <Moment
          icon={Sunrise}
          label="月出"
          time={rise}
          date={date}
          note={moon.riseOnPreviousDay ? '前日' : undefined}
        />
        <Moment
          icon={Sunset}
          label="月落"
          time={set}
          date={date}
          note={moon.setOnNextDay ? '次日' : undefined}
        />
        <Moment icon={Telescope} label="中天" time={upperTransit} date={date} note="最佳观测" best />
        <Moment icon={ArrowDownToLine} label="下中天" time={lowerTransit} date={date} note={apart} />
      </div>
    </section>
  )
}

interface MomentProps {
  icon: ComponentType
  label: string
  time?: Date
  date: Date
  /** In its place, a bar shows how far into the day the moment lies. */
  note?: string
  best?: boolean
}

function Moment({ icon: MomentIcon, label, time, date, note, best }: MomentProps) {
  const share = time ? Math.min(1, Math.max(0, (time.getTime() - date.getTime()) / 86_400_000)) : 0
  return (
    <div className={`${styles.moment} ${best ? styles.best : ''}`}>
      <span>
        <MomentIcon />
        {label}
      </span>
      <time>{clockText(time)}</time>
      {note ? <small>{note}</small> : <i style={{ '--share': `${share * 100}%` } as CSSProperties} />}
    </div>
  )
}

function durationText(from: Date, to: Date): string {
  const minutes = Math.floor((to.getTime() - from.getTime()) / 60_000)
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return rest < 1 ? `预计时长 ${hours}小时` : `预计时长 ${hours}时${rest}分`
}
