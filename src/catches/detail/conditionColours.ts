import { clamp } from '../../base/numbers'

/** From "not rated" over bad to good, on the dark table. */
const rankColours = ['#ffffff', '#eb132d', '#f66c35', '#fdcf03', '#02cc00', '#09bb07']

export const rankColour = (rank = 0) => rankColours[clamp(rank, 0, 5)]!

export function scoreVerdict(score: number): { text: string; colour: string } {
  if (score > 78) return { text: '爆护', colour: '#02cc00' }
  if (score > 60) return { text: '有口', colour: '#fdcf03' }
  return { text: '口差', colour: '#eb132d' }
}
