/*
 * Builds the cards for one day of the moon page. `moonDayOf` works out everything once from day,
 * place and moment, and the phase, distance and times cards only format parts of that result. The
 * month calendar at the end takes nothing from it.
 */
import { useMemo } from 'react'
import type { Position } from '../../base/coordinates'
import { CardColumn, InfoChip, SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { clockText } from '../../common/days'
import { dash } from '../../common/format'
import { amountOf } from '../../common/units'
import { AdviceCard } from '../AdviceCard'
import { moonTerms } from '../terms'
import { MoonCalendar } from './MoonCalendar'
import styles from './MoonDetail.module.css'
import { MoonPicture } from './MoonPicture'
import { MoonTimes } from './MoonTimes'
import { type MoonDay, moonDayOf, moonPhaseTip } from './moonDay'

interface Props {
  date: Date
  /** On that day: the time for which the page tells the moon's height and direction. */
  moment: Date
  /**
   * May be missing; the cards then have to do without the values that depend on the place.
   */
  position?: Position
}

export function MoonDetail({ date, moment, position }: Props) {
  // Dates are compared by identity here, so callers should pass the same objects while nothing has
  // changed. `MoonModel` does: today's moment is replaced when it looks at the clock, and other
  // days stand for themselves.
  const moon = useMemo(() => moonDayOf(date, position, moment), [date, position, moment])
  return (
    <CardColumn>
      <PhaseCard moon={moon} />
      <DistanceCard moon={moon} moment={moment} />
      <AdviceCard title="专家提示" text={moonPhaseTip(moon.phaseName)} />
      <MoonTimes moon={moon} date={date} />
      <MoonCalendar />
    </CardColumn>
  )
}

function PhaseCard({ moon }: { moon: MoonDay }) {
  // The fraction is a share from 0 to 1, which the picture takes as it is, while the text needs it
  // times 100: 0.5 is told as 50.
  const { fraction, age, phaseName } = moon
  return (
    <SoftCard className={styles.phase}>
      <MoonPicture fraction={fraction} age={age} size={180} />
      <dl>
        <div>
          <dt>月龄</dt>
          <dd>
            <ValueWithUnit {...amountOf(age, 0, '天')} />
          </dd>
          <Term term="moonAge" label="月龄说明" />
        </div>
        <div className={styles.lit}>
          <dt>光照率</dt>
          <dd>
            <ValueWithUnit {...amountOf(fraction * 100, 1, '%')} />
          </dd>
          <Term term="illumination" label="光照率说明" />
        </div>
      </dl>
      <h2>{phaseName}</h2>
      <Term term="moonPhase" label="月相说明" />
    </SoftCard>
  )
}

/**
 * Typing the key by `moonTerms` makes a misspelt term fail to compile.
 */
const Term = ({ term, label }: { term: keyof typeof moonTerms; label: string }) => (
  <InfoChip label={label} title={moonTerms[term].title} explanation={moonTerms[term].text} />
)

function DistanceCard({ moon, moment }: { moon: MoonDay; moment: Date }) {
  // The fixed locale groups digits alike whatever the phone's language: 384399.6 becomes
  // "384,400".
  const kilometres = moon.distanceKm === undefined ? dash : Math.round(moon.distanceKm).toLocaleString('en')
  return (
    <SoftCard title="距离地球" trailing={clockText(moment)}>
      <p className={styles.distance}>
        <ValueWithUnit value={kilometres} unit="千米" />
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
    </SoftCard>
  )
}
