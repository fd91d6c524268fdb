import { askQuestion } from '../../common/popups/dialogs'
import { areRecordsLost } from '../../store/database'
import { cloudSync } from './cloudSync'
import { syncHandlers } from './syncHandlers'

/** Asks once, after the browser has cleared the phone's records, whether to fetch them from the cloud. */
export async function offerLostRecords() {
  await Promise.all(syncHandlers.map(({ list }) => list.load()))
  const areThere = syncHandlers.some(({ list, everyPhoneHas }) =>
    list.items.some(({ id }) => !everyPhoneHas?.(id)),
  )
  const isWanted = !areThere && (await askQuestion(question))
  await areRecordsLost.remove()
  if (isWanted) await cloudSync.pullFromCloud()
}

const question = {
  title: '本机记录已丢失',
  content: '手机空间不足时，浏览器清除了保存在本机的标记、测量和轨迹。同步过的可以从云端拉取。',
  confirm: '拉取云端',
}
