/*
 * Draws the curve of a day's hours and the moon at several fractions, from invented data. The
 * chosen hour lives here: the curve reports a pick through `onPick`, and the new state returns to
 * it as `marked`.
 */
import { useState } from 'react'
import { HourCurve } from '../../common/charts/HourCurve'
import { MoonPicture } from '../../tides/moon/MoonPicture'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

/** Two tides a day, of which the station has not measured some hours. */
const tides = Array.from({ length: 24 }, (_, hour) => ({
  hour,
  value: hour > 7 && hour < 11 ? undefined : 3 + 2 * Math.sin(hour / 2),
}))
/**
 * The start is greater than the end, as the window runs from 21 over midnight to 3.
 */
const pastMidnight = [{ start: 21, end: 3 }]
const hourLabels = [8, 16]
/**
 * They are keys too, so none may occur twice. The smaller moons take `slice(1, 4)`, which is 0.2,
 * 0.5 and 0.8.
 */
const moons = [0.005, 0.2, 0.5, 0.8, 1]

export function CurveSamples() {
  const [marked, setMarked] = useState(17)
  // The mark sits on the curve: at hour 3 the formula gives 3 + 2 * sin(1.5), about 4.995, which
  // `toFixed(1)` writes as 5.0.
  return (
    <>
      <Sample name="HourCurve">
        <div className={styles.wide}>
          <HourCurve
            label="潮高曲线"
            points={tides}
            colour="#1d4ed8"
            marked={marked}
            onPick={setMarked}
            dashedUpTo={14}
            passedUpTo={14}
            windows={pastMidnight}
            windowColour="#9a3412"
            tickText={value => value.toFixed(1)}
            hourLabels={hourLabels}
            marks={[{ hour: 3, value: 5, text: '最高 5.0' }]}
          />
        </div>
      </Sample>
      <Sample name="MoonPicture">
        <div className={styles.night}>
          {moons.map(fraction => (
            <MoonPicture key={fraction} fraction={fraction} age={7} size={40} />
          ))}
          {moons.slice(1, 4).map(fraction => (
            <MoonPicture key={fraction} fraction={fraction} age={22} size={18} />
          ))}
        </div>
      </Sample>
    </>
  )
}
