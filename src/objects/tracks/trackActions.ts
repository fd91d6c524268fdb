/*
 * Offers moving and deleting for a track picked from a list. Each action first asks the user and
 * then changes the store through `attempt`, which is given the message for success. The track is
 * looked up again with `current` when the sheet opens and once more after each question, because a
 * sync may change the store while a dialog is open.
 */
import { attempt } from '../../common/popups/attempt'
import { askToDelete, showActionSheet } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { pickTargetFolder } from '../folders/folderActions'
import { presentOf } from '../presentOf'
import { isRecordedHere, type TrackSession, trackTitle } from './trackSession'
import { discardTrack, moveTrack, trackSessions } from './trackStore'

const current = (track: TrackSession) => presentOf(trackSessions, track, '轨迹')

async function move(listed: TrackSession) {
  const folderId = await pickTargetFolder(listed.folderId)
  // Without a chosen folder nothing happens, and `current` is not even asked.
  if (folderId && current(listed)) await attempt(() => moveTrack(listed.id, folderId), '轨迹已移动')
}

async function deleteConfirmed(listed: TrackSession) {
  // One that another phone records may never end: that phone may be lost. If not, the track comes back from it.
  if (isRecordedHere(listed)) return showToast('轨迹正在记录，请先结束')
  if ((await askToDelete('轨迹', trackTitle(listed))) && current(listed))
    await attempt(() => discardTrack(listed.id), '轨迹已删除')
}

export function showTrackActions(listed: TrackSession) {
  const track = current(listed)
  if (!track) return
  void showActionSheet(
    [
      { label: '移动到其他文件夹', onPressed: () => void move(track) },
      { label: '删除', isDestructive: true, onPressed: () => void deleteConfirmed(track) },
    ],
    { title: trackTitle(track) },
  )
}
