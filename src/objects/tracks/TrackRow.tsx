/*
 * Draws a track as a list row with its title, state, distance and time of last update. Tapping the
 * row opens playback by the track's id, while the button at its side opens the action sheet. The
 * state is worked out anew at each rendering from the track and the current time.
 */
import { EllipsisVertical, Route } from 'lucide-react'
import { dayMs } from '../../base/chinaTime'
import { formatDate, formatMoment } from '../../common/format'
import { push } from '../../navigation/stack'
import { trueNow } from '../../net/serverClock'
import { trackPlaybackPage } from '../../tracks/pages'
import { ItemRow, RowButton } from '../folders/ItemRow'
import { showTrackActions } from './trackActions'
import { formatDistance } from './trackFormat'
import { isRecordedHere, isUnfinished, lastPointOf, type TrackSession, trackTitle } from './trackSession'

/** One that another phone began goes no further once that phone is lost. */
function stateOf(track: TrackSession): string {
  if (!isUnfinished(track)) return '轨迹'
  const last = lastPointOf(track)
  // A track recorded on this phone never counts as cut off, however old its last point is. One
  // from elsewhere whose last point is 25 hours old does, and the row then shows the time of that
  // point instead of "未结束".
  const isCutOff = !isRecordedHere(track) && trueNow() - last > dayMs
  return isCutOff ? `只传到${formatDate(new Date(last), 'HH:mm')}` : '未结束'
}

export const TrackRow = ({ track }: { track: TrackSession }) => (
  <ItemRow
    icon={<Route />}
    title={trackTitle(track)}
    details={[
      `${stateOf(track)} · ${formatDistance(track.distanceMeters)} · 更新于 ${formatMoment(track.updatedAt)}`,
    ]}
    onOpen={() => push(trackPlaybackPage, { sessionId: track.id })}
  >
    <RowButton label="轨迹操作" onTap={() => showTrackActions(track)}>
      <EllipsisVertical />
    </RowButton>
  </ItemRow>
)
