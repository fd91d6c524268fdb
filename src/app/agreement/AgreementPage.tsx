/*
 * Welcomes a new user and asks for consent. Agreeing goes through the shared button, with its
 * usage event switched on; declining logs an event of its own and opens the page that explains why
 * consent is needed.
 */
import { AgreementNoticeCard } from '../../account/consent'
import { HaloLogo } from '../../common/art/Brand'
import { pushRoute } from '../../navigation/stack'
import { reportRetentionEvent } from '../../net/usageLog'
import { AgreeButton } from './AgreeButton'
import styles from './agreement.module.css'

/** The first page of a new user. */
export function AgreementPage() {
  // Pushes the page rather than replacing this one, so that going back returns to the question.
  const decline = () => {
    reportRetentionEvent('privacy_disagree', '拒绝隐私协议')
    void pushRoute('/privacy-block')
  }
  return (
    <div className={styles.welcome}>
      <span className={styles.largeCircle} />
      <span className={styles.smallCircle} />
      <HaloLogo />
      <h1 className={styles.title}>欢迎使用Ostrelle</h1>
      <p className={styles.slogan}>掌握钓点，把握鱼情</p>
      <hr className={styles.rule} />
      <AgreementNoticeCard />
      <div className={styles.answers}>
        <AgreeButton report />
        <button type="button" className={styles.decline} onClick={decline}>
          不同意
        </button>
      </div>
    </div>
  )
}
