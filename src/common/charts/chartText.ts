import { userSettings } from '../../store/userSettings'
import { designUnits } from '../theme/scale'

export const chartLabelColour = 'rgb(108,120,136)'

/** Letters in a drawing grow with the user's text size, but less than others: the room for them does not. */
const chartTextScale = () => Math.min(userSettings.current.fontSizeScale, 1.2)

/** Screen pixels for a text of a chart. */
export const chartTextSize = (size: number) => designUnits(size) * chartTextScale()

/** For a text in a drawing of design units. */
export const curveTextSize = () => 12 * chartTextScale()

/** Near enough to keep a text inside: Chinese characters are square, digits about half as wide. */
export function curveTextWidth(text: string): number {
  const size = curveTextSize()
  return [...text].reduce((width, character) => width + (character > '\u2e80' ? size : size * 0.56), 0)
}
