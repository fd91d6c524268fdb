import { clamp } from '../../base/numbers'
import { amountOf } from '../../common/units'

/** So many Chinese letters fit two lines, wherever these break. */
const longestTitle = 14

/** Done here, since a picture made of the page cuts lines without "…". */
export function shortened(title: string): string {
  let width = 0
  const letters = [...title]
  const fitting = letters.findIndex(letter => {
    width += /[\u2e80-\uffff]/.test(letter) ? 1 : 0.6
    return width > longestTitle
  })
  return fitting < 0 ? title : `${letters.slice(0, fitting - 1).join('')}…`
}

/** Unlike in the replay, whoever stood has a speed. */
export const posterSpeed = (metresPerSecond: number) =>
  amountOf(clamp(metresPerSecond * 3.6, 0, 400), 1, 'km/h')
