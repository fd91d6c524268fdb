import { forgetAnswersFor } from '../common/loading/KeptQuestion'
import { logError } from '../platform/log'
import { removeRecords } from '../store/removeRecords'

/** For an account that is gone for good: the phone keeps nothing of it. Its login has to be ended before. */
export const forgetAccount = (userId: string) =>
  Promise.all([removeRecords(), forgetAnswersFor(userId)]).catch(error =>
    logError('清除手机上的记录失败', error),
  )
