import { text } from '../../base/readers'
import { forgetAnswersFor } from '../../common/loading/KeptQuestion'
import { showInfo } from '../../common/popups/dialogs'
import { logError } from '../../platform/log'
import { preference, removeTextsOf } from '../../store/preferences'
import { removeRecords } from '../../store/removeRecords'

/**
 * The account whose end was asked for on this phone, until it is known what came of that. Only this phone forgets it:
 * anybody who gets into an account can remove it, but nobody can reach what its user's own phone keeps.
 */
export const removalAsked = preference('removal_asked', text)

/** The phone keeps nothing of an account that is gone for good. Its login has to be ended before. */
export async function forgetAccount(userId: string) {
  await Promise.all([removeRecords(), forgetAnswersFor(userId), removeTextsOf(userId)]).catch(error =>
    logError('清除手机上的记录失败', error),
  )
  await removalAsked.remove()
}

/** On a phone where nobody has asked for it. */
export const tellRemoval = () =>
  showInfo(
    '账号已注销',
    '这个账号已在另一部手机上注销。这部手机上的标记、测量和轨迹都还在，重新登录后可以继续使用。',
  )
