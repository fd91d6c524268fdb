import { userSettings } from '../../store/userSettings'
import { designUnits } from '../theme/scale'

export const chartLabelColour = 'rgb(108,120,136)'

/** Letters in a drawing grow with the user's text size, but less than others: the room for them does not. */
export const chartTextScale = () => Math.min(userSettings.current.fontSizeScale, 1.2)

/** Screen pixels for a text of a chart. */
export const chartTextSize = (size: number) => designUnits(size) * chartTextScale()
