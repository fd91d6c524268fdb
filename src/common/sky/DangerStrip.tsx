import { TriangleAlert } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { dayOf } from '../../base/chinaTime'
import type { Stretch } from '../../shared/sky/judgement'
import { restOf, warningsOf } from '../../shared/sky/warnings'
import { runningTime } from '../minuteClock'
import styles from './DangerStrip.module.css'
import { isCutOff, isDangerousAt } from './heed'

interface DangerStripProps {
  dangers: readonly Stretch[]
  /** Of which the page speaks ("yyyy-MM-dd"); today when it is missing. */
  day?: string
}

/**
 * Leads every page on which somebody decides whether to go: red while nobody should be there, and brown when that is still
 * to come, or concerns boats and reefs alone. Nothing below repeats it.
 */
export const DangerStrip = observer(({ dangers, day }: DangerStripProps) => {
  const now = new Date(runningTime())
  const today = dayOf(now)
  const isToday = day === undefined || day === today
  if (!isToday && day < today) return null
  const [first, ...others] = warningsOf(dangers, isToday ? restOf(today, now) : restOf(day))
  if (!first) return null
  return (
    <section className={styles.strip} data-now={isToday && isDangerousAt(dangers, now)} role="alert">
      <TriangleAlert />
      <div>
        <strong>{first}</strong>
        {others.map(warning => (
          <p key={warning}>{warning}</p>
        ))}
        {isToday && isCutOff(dangers, now) && <p>已经在礁上的：往高处退，叫船来接</p>}
      </div>
    </section>
  )
})
