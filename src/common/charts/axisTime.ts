import { inChina } from '../../base/chinaTime'

/**
 * A moment as charts take it. The library knows only the phone's own clock and UTC: `ChartView` has it draw UTC,
 * which then reads as China's clock, and the days below a curve begin at China's midnight.
 */
export const axisTime = (time: Date): number => inChina(time).getTime()
