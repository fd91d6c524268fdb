import type { PageLife } from '../../common/PageLife'
import { reportRetentionEvent } from '../../net/usageLog'
import { savePrivacyAgreed } from '../../store/agreement'
import { enterMain } from '../entrance'
import { prepare } from '../prepare'

/** Milliseconds that services of other makers need after their start before the app may use them. */
const settlingTime = 1000

/** Called by every button that agrees. From then on the app may ask the server. */
export async function acceptPrivacy(life: PageLife, report: boolean) {
  await savePrivacyAgreed()
  if (report) reportRetentionEvent('privacy_agree', '同意隐私协议')
  await prepare(settlingTime)
  if (life.open) enterMain()
}
