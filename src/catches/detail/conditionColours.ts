import { clamp } from '../../base/numbers'

/** Light and calm, as they are read on the dark table. */
const [bad, poor, fair, good, best] = ['#f49a92', '#f3b58c', '#efd68b', '#b5dcab', '#93d3ac'] as const

const rankColours = ['#ffffff', bad, poor, fair, good, best]

/** From "not rated" over bad to good. */
export const rankColour = (rank = 0) => rankColours[clamp(rank, 0, 5)]!

export function scoreVerdict(score: number): { text: string; colour: string } {
  if (score > 78) return { text: '爆护', colour: best }
  if (score > 60) return { text: '有口', colour: fair }
  return { text: '口差', colour: bad }
}
