import { minuteMs } from '../../base/chinaTime'
import { optional, wholeNumber } from '../../base/readers'
import { formatDate } from '../../common/format'
import { askQuestion, askYesOrNo } from '../../common/popups/dialogs'
import { measuresInBackground } from '../../platform/backgroundLocation'
import { preference } from '../../store/preferences'
import { formatDuration, formatTrackTime } from '../trackFormat'
import type { TrackPoint } from '../trackPoint'
import type { TrackSession } from '../trackSession'
import { findForgottenEnd } from './forgottenEnd'

/** The last point of a track of which the user has said that it goes on. */
const goesOn = preference('track_goes_on', optional(wholeNumber))

/**
 * When a trip was over that its user has forgotten to end, as he confirms, or 'never' when it was not. Whoever says so
 * isn't asked again, unless he forgets the track once more. Nothing when he turns away from the question.
 */
export async function askForForgottenEnd(
  points: readonly TrackPoint[],
  otherwise: string,
): Promise<number | 'never' | undefined> {
  const end = findForgottenEnd(points, goesOn.get(), !measuresInBackground)
  if (!end) return 'never'
  const { at, by, metres } = end
  const latest = points.at(-1)!.sampledAt
  const isToday = new Date(at).toDateString() === new Date(latest).toDateString()
  const time = isToday ? formatDate(new Date(at), 'HH:mm') : formatTrackTime(at)
  const since = metres < 1000 ? '几乎没有移动' : `移动了${Math.round(metres / 1000)}公里`
  const what = {
    silence: `轨迹在${time}中断，之后`,
    rest: `轨迹在${time}停下，之后`,
    drive: `${time}起像是在乘车，`,
  }[by]
  const isOver = await askYesOrNo({
    title: '行程已经结束？',
    content: `${what}${since}。要在${time}结束吗？`,
    confirm: '在那时结束',
    cancel: otherwise,
  })
  if (isOver) return at
  if (isOver === undefined) return undefined
  await goesOn.set(latest)
  return 'never'
}

/** Asks before minutes of recording are deleted. Whoever closes the question keeps the track. */
export const isWantedAllTheSame = async ({ activeDurationMs }: TrackSession) =>
  activeDurationMs >= minuteMs &&
  !(await askQuestion({
    title: '轨迹距离为 0',
    content: `已记录 ${formatDuration(activeDurationMs)}，但没有测到移动。要删除这条记录吗？`,
    confirm: '删除',
    cancel: '保留',
    destructive: true,
  }))
