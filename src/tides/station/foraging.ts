import { type HourWindow, hourText, windowText } from '../../common/hourWindow'
import { snailWarning } from '../../shared/fishWarnings'

/** Hours before the end from which it isn't worth walking out any more. */
const lastWayOut = 0.5

/** Hours after the end at which whoever is still out there must know when it was. */
const reminder = 0.5

/** How a window stands at an hour of its day, the most urgent first: turn back, one can still set out, it is over. */
export const phases = ['closing', 'open', 'over'] as const
export type Phase = (typeof phases)[number]

/** @param hour missing on other days than today */
export function phaseOf({ start = 0, end = 24 }: HourWindow, hour?: number): Phase {
  if (hour === undefined || end < start || hour <= end - lastWayOut) return 'open'
  return hour < end + reminder ? 'closing' : 'over'
}

/** For those who think of setting out, and for those who are out there. */
export function foragingText(windows: HourWindow[], hour?: number): string {
  const inPhase = (phase: Phase) => windows.filter(window => phaseOf(window, hour) === phase)
  const [open, closing] = [inPhase('open'), inPhase('closing')]
  const turnBack = closing.map(({ end = 24 }) =>
    end > hour!
      ? `现在不宜再下滩，滩上的人请在${hourText(end)}前返回。`
      : `${hourText(end)}已过，还在滩上的人请马上返回。`,
  )
  const ahead = open.map(window => windowText(window, '–')).join('、')
  return turnBack.join('') + (ahead && `赶海推荐：${ahead}。${snailWarning}。`)
}
