/*
 * Explains that the app can't be used without consent, and offers both legal documents for reading
 * as well as another chance to agree. Agreeing here takes the same path as on the first page, but
 * with `report` off, so `acceptPrivacy` logs no agreement event.
 */
import { ShieldAlert } from 'lucide-react'
import { ConsentRequiredCard } from '../../account/consent'
import { openPrivacyPolicy, openUserAgreement } from '../../account/legal'
import { AgreeButton } from './AgreeButton'
import styles from './agreement.module.css'

/** What a user sees who has refused; going back leads to the question again. */
export function AgreementBlockPage() {
  return (
    <div className={styles.block}>
      <span className={styles.badge}>
        <ShieldAlert />
      </span>
      <h1 className={styles.title}>需要您的同意</h1>
      <p className={styles.reason}>无法在未授权状态下继续使用</p>
      <ConsentRequiredCard />
      <div className={styles.documents}>
        <button type="button" onClick={openPrivacyPolicy}>
          隐私政策
        </button>
        <button type="button" onClick={openUserAgreement}>
          用户协议
        </button>
      </div>
      <div className={styles.answers}>
        <AgreeButton report={false} />
      </div>
    </div>
  )
}
