import { yesNo } from '../../base/readers'
import { forgetAnswersFor } from '../../common/loading/KeptQuestion'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { showInfo } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { moveGuestRecords } from '../../objects/moveGuestRecords'
import { logError } from '../../platform/log'
import { preference, removeTextsOf } from '../../store/preferences'
import { goneAccounts, leaveRecordsOf } from '../../store/recordOwner'
import { removeRecordsOf } from '../../store/removeRecords'
import { loginOf } from '../formerLogins'

/**
 * Whether the end of this account was asked for on this phone, until it is known what came of that. Only this phone
 * forgets it: anybody who gets into an account can remove it, but nobody can reach what its user's own phone keeps.
 */
export const removalAsked = (userId: string) => preference(`removal_asked@${userId}`, yesNo, false)

/** One for the whole app, as it goes on when its page is left. */
export const removing = new OneAtATime()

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

/** On a phone where nobody has asked for it. */
export const tellRemoval = (userId: string) =>
  showInfo(
    '账号已注销',
    `这个账号已在另一部手机上注销，上传过的照片随它一起清除了。这部手机上的标记、测量和轨迹都还在，用${loginOf(userId) ?? '原来的方式'}重新登录后可以继续使用。`,
  )
