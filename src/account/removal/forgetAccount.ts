import { forgetAnswersFor } from '../../common/loading/KeptQuestion'
import { showInfo } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { moveGuestRecords } from '../../objects/moveGuestRecords'
import { logError } from '../../platform/log'
import { removeTextsOf } from '../../store/preferences'
import { goneAccounts, leaveRecordsOf } from '../../store/recordOwner'
import { removeRecordsOf } from '../../store/removeRecords'

/**
 * The server has said that the account is gone, and its login has been ended. From now on nobody sees what it has on
 * this phone.
 */
export async function forgetAccount(userId: string) {
  leaveRecordsOf(userId)
  if (await forgetGoneAccounts()) showToast('账号已注销')
  else
    await showInfo(
      '账号已注销',
      '这部手机暂时无法清除它留下的内容，下次打开应用时会清除。在此之前谁也看不到。',
    )
}

/** Also at the next start, when the phone has refused it or the app was ended. Gives whether nothing is left. */
export async function forgetGoneAccounts(): Promise<boolean> {
  try {
    // What guests have made there is theirs.
    await moveGuestRecords()
    for (const userId of goneAccounts()) {
      await Promise.all([forgetAnswersFor(userId), removeTextsOf(userId)])
      // He may have signed in meanwhile: a server that was put back to an earlier day knows him again.
      if (goneAccounts().includes(userId)) await removeRecordsOf(userId)
    }
    return true
  } catch (error) {
    logError('清除手机上的记录失败', error)
    return false
  }
}
