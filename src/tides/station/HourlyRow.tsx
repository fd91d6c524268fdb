/*
 * Draws one hour of the table: a line of tide figures with a trend arrow, and three lines of text
 * on current direction, wind and weather. The row gets its height, trend and highlight from
 * outside, while units are read from the user's settings. Missing readings either become a dash or
 * drop their part of the line, depending on the reading.
 */
import { ArrowDownRight, ArrowRight, ArrowUpRight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { memo } from 'react'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { hourText } from '../../common/hourWindow'
import { percentText } from '../../common/sky/airTexts'
import { currentSpeeds, distances, pressureChanges, waterHeights, windSpeeds } from '../../common/units'
import { skyShortName, windDirectionShortName, windGradeOf } from '../../shared/sky/words'
import { type UserSettings, userSettings } from '../../store/userSettings'
import { TermIcon } from '../TermDialog'
import styles from './HourlyTable.module.css'
import type { DayHour } from './TideDetailModel'
import type { TideHour, TideHourWeather } from './tideDetail'

interface Props {
  hour: DayHour
  /** Metres */
  height?: number
  /**
   * Three states: true is rising, false is falling, and undefined draws the level arrow.
   */
  rising?: boolean
  highlighted: boolean
}

/** A finger on the curve runs through the day: only the rows that it enters and leaves are drawn anew. */
export const HourlyRow = memo(
  observer(({ hour, height, rising, highlighted }: Props) => {
    // Read inside the observer, so that a change of unit redraws the row although memo sees the
    // same props.
    const units = userSettings.current
    return (
      <article className={`${styles.row} ${highlighted ? styles.highlighted : ''}`}>
        <div className={styles.figures}>
          <time>{hourText(hour.hour)}</time>
          <span>
            流速 <ValueWithUnit {...currentSpeeds.amount(hour.speed, units.currentSpeedUnit)} />
            <TermIcon term="currentSpeed" />
          </span>
          <span className={styles.height}>
            潮高 <ValueWithUnit {...waterHeights.amount(height, units.lengthUnit)} />
            <TermIcon term="tideHeight" />
          </span>
          <Trend rising={rising} />
        </div>
        {conditions(hour, units).map(line => (
          <p key={line}>{line}</p>
        ))}
      </article>
    )
  }),
)

function Trend({ rising }: { rising?: boolean }) {
  if (rising) return <ArrowUpRight className={styles.rising} aria-label="涨" />
  // Compared with false itself, because an undefined trend must fall through to the level arrow.
  if (rising === false) return <ArrowDownRight className={styles.falling} aria-label="落" />
  return <ArrowRight className={styles.steady} aria-label="平" />
}

/** Lines that break only behind a dot. */
function conditions(hour: TideHour, units: UserSettings): string[] {
  // An hour without weather is treated as one with every reading missing, so all three lines still
  // appear.
  const weather: TideHourWeather = hour.weather ?? {}
  const { gust, visibility, precipitation = 0, waves, skycon } = weather
  // A code without a short name is shown as it is; only a missing code becomes a dash.
  const sky = skycon ? (skyShortName(skycon) ?? skycon) : dash
  // Parts that are false are filtered out before joining, so no stray dots remain. Gust,
  // visibility and waves vanish when undefined, rain also when it is 0; the other parts keep their
  // label and show a dash.
  return [
    [
      `潮向 ${directionName(hour.direction)}`,
      windText(weather, units),
      gust !== undefined && `阵风 ${windSpeeds.text(gust, units.windSpeedUnit)}`,
    ],
    [
      `压差 ${pressureChanges.change(weather.pressureChange, units.pressureUnit)}`,
      `辐射 ${weather.radiation?.toFixed(0) ?? dash} W/m²`,
      visibility !== undefined && `能见 ${distances.text(visibility, units.distanceUnit)}`,
    ],
    [
      `天气 ${sky}`,
      `云量 ${percentText(weather.cloud)}`,
      `湿度 ${percentText(weather.humidity)}`,
      precipitation > 0 && `降雨 ${precipitation.toFixed(1)} mm/h`,
      waves !== undefined && `涌浪 ${waterHeights.text(waves, units.lengthUnit)}`,
    ],
  ].map(parts => unbroken(parts.filter(Boolean).join(' · ')).replaceAll('·\u00a0', '· '))
}

/**
 * Makes every space non-breaking, which ties label, value and unit together. The caller then
 * restores the one behind each dot, so "a b · c" can wrap only before c.
 */
const unbroken = (line: string) => line.replaceAll(' ', '\u00a0')

const directionName = (degrees: number | undefined) =>
  degrees === undefined ? dash : windDirectionShortName(degrees)

function windText({ windSpeed, windDirection }: TideHourWeather, units: UserSettings): string {
  // With both readings missing one dash stands for the whole wind. With only one missing, the dash
  // takes just its place: a known direction without speed keeps its name and has a dash for the
  // grade.
  if (windSpeed === undefined && windDirection === undefined) return `风 ${dash}`
  const grade = windSpeed === undefined ? dash : `${windGradeOf(windSpeed)}级`
  return `风 ${directionName(windDirection)} ${grade} ${windSpeeds.text(windSpeed, units.windSpeedUnit)}`
}
