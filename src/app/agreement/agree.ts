import type { PageLife } from '../../common/PageLife'
import { reportRetentionEvent } from '../../net/usageLog'
import { savePrivacyAgreed } from '../../store/agreement'
import { enterMain } from '../entrance'
import { prepare } from '../prepare'

/** Outside services take a moment after their start before anything may ask them. */
const settlingTime = 1000

/** The one way to agree. From here on the phone may talk to the server. */
export async function acceptPrivacy(life: PageLife, report: boolean) {
  await savePrivacyAgreed()
  if (report) reportRetentionEvent('privacy_agree', '同意隐私协议')
  await prepare(settlingTime)
  if (life.open) enterMain()
}
