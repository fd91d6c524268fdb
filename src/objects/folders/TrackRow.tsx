/*
 * Draws a track as a row, with its title and one line for its state, distance and last change. A
 * tap pushes the playback page with the track's id, and the button at the right opens its menu.
 */
import { EllipsisVertical, Route } from 'lucide-react'
import { formatMoment } from '../../common/format'
import { push } from '../../navigation/stack'
import { trackPlaybackPage } from '../../tracks/pages'
import { formatDistance } from '../../tracks/trackFormat'
import { isUnfinished, type TrackSession, trackTitle } from '../../tracks/trackSession'
import { ItemRow, RowButton } from './ItemRow'
import { showTrackActions } from './trackActions'

/**
 * An unfinished track opens like any other; the first word of the line tells it apart.
 */
export const TrackRow = ({ track }: { track: TrackSession }) => (
  <ItemRow
    icon={<Route />}
    title={trackTitle(track)}
    details={[
      `${isUnfinished(track) ? '未结束' : '轨迹'} · ${formatDistance(track.distanceMeters)} · 更新于 ${formatMoment(track.updatedAt)}`,
    ]}
    onOpen={() => push(trackPlaybackPage, { sessionId: track.id })}
  >
    <RowButton label="轨迹操作" onTap={() => showTrackActions(track)}>
      <EllipsisVertical />
    </RowButton>
  </ItemRow>
)
