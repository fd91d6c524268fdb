/*
 * Shows award lines in a window, moving on by one line at each tick of a timer, and sets their
 * figures in bold. Without lines it draws nothing.
 */
import { Award } from 'lucide-react'
import { useEffect, useState } from 'react'
import styles from './AwardBanner.module.css'

const turnEvery = 2000

/** What the catch earned; two lines take turns. */
export function AwardBanner({ lines }: { lines: string[] }) {
  // Counts on without end; the remainder picks the line. With two lines, turn 3 leaves 1 and
  // shifts by -100%, and turn 4 is back at no shift.
  const [turn, setTurn] = useState(0)
  useEffect(() => {
    if (lines.length < 2) return
    // Adds to the last value, since the effect is not run again at each turn and would otherwise
    // keep seeing the first one.
    const timer = setInterval(() => setTurn(last => last + 1), turnEvery)
    return () => clearInterval(timer)
  }, [lines.length])
  if (lines.length === 0) return null
  return (
    <div className={styles.banner}>
      <span className={styles.sign}>
        <Award />
        奖励
      </span>
      <div className={styles.window}>
        <div className={styles.lines} style={{ transform: `translateY(-${turn % lines.length}00%)` }}>
          {lines.map(line => (
            <AwardLine key={line} line={line} />
          ))}
        </div>
      </div>
    </div>
  )
}

/** Its figures stand out: "+20". */
const AwardLine = ({ line }: { line: string }) => (
  <p>
    {line.split(/(\+?\d+)/).map((part, index) => {
      // Splitting by a captured group puts the figures at odd places: "获得+20分" gives "获得", "+20",
      // "分". A line that begins with a figure gets an empty first part, so this still holds.
      const isFigure = index % 2 === 1
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a line never move
      return isFigure ? <b key={index}>{part}</b> : part
    })}
  </p>
)
