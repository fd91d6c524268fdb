import { askQuestion } from '../../common/popups/dialogs'
import { recordState } from '../../store/recordState'
import { cloudSync } from './cloudSync'
import { syncHandlers } from './syncHandlers'

/** Asks once, after the browser has cleared the phone's records, whether to fetch them from the cloud. */
export async function offerLostRecords() {
  await Promise.all(syncHandlers.map(({ list }) => list.load()))
  const areThere = syncHandlers.some(({ list, everyPhoneHas }) =>
    list.items.some(({ id }) => !everyPhoneHas?.(id)),
  )
  const isWanted = !areThere && (await askQuestion(question))
  await recordState.set('kept')
  if (isWanted) await cloudSync.pullFromCloud()
}

const question = {
  title: '本机内容已被清除',
  content: '手机空间不足，浏览器清除了应用保存在本机的内容。同步过的标记、测量和轨迹可以从云端拉取。',
  confirm: '拉取云端',
}
