/*
 * Draws the login page around its model: either the one-tap entry or the phone form, then the
 * consent row and the way past the login. The model decides what is visible through its `oneTap`
 * part, and the taps go back to the model's methods.
 */
import { observer } from 'mobx-react-lite'
import { BrandView } from '../../common/art/Brand'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { solveCaptcha } from '../../sdks/captcha'
import { isPhonePlayed } from '../../sdks/standIn'
import { AgreementCheckRow } from '../consent'
import { askConsent } from './askConsent'
import { LoginModel } from './LoginModel'
import styles from './LoginPage.module.css'
import { OneTapAuthDialog } from './OneTapAuthDialog'
import { PhoneCodeForm } from './PhoneCodeForm'
import { WeChatIcon } from './WeChatIcon'

export const LoginPage = observer(() => {
  // The captcha and the consent dialog are handed in here, so the model can wait for their answers
  // without knowing how they are drawn.
  const model = usePageModel(life => new LoginModel(life, { solveCaptcha, askConsent }))
  // The phone form comes first, since `offered` starts as false and turns true only after a valid
  // pre-login. The dialog is there just as long as `question` is set, and any answer to it clears
  // that. Methods passed on without a wrapper rely on being bound to the model.
  return (
    <div className={styles.page}>
      <div className={styles.content}>
        <BrandView />
        {model.oneTap.offered ? <OneTapEntry model={model} /> : <PhoneCodeForm model={model} />}
        <AgreementCheckRow ticked={model.agreed} onChange={model.setAgreed} />
        {isPhonePlayed() && <QuickLoginRow onTap={model.loginWithWeChat} />}
        <button type="button" className={styles.skip} onClick={model.skip}>
          先去逛逛
        </button>
      </div>
      {model.oneTap.question && <OneTapAuthDialog {...model.oneTap.question} />}
    </div>
  )
})

/**
 * Choosing the SMS code withdraws the offer, and the page puts the phone form in place of this
 * entry.
 */
const OneTapEntry = ({ model }: { model: LoginModel }) => (
  <div className={styles.oneTap}>
    <WideButton onClick={model.loginWithOneTap}>一键登录</WideButton>
    <button type="button" className={styles.skip} onClick={() => model.oneTap.withdraw()}>
      短信验证码登录
    </button>
  </div>
)

/** WeChat's kit is only played: elsewhere nobody could sign in by it. */
const QuickLoginRow = ({ onTap }: { onTap: () => void }) => (
  <div className={styles.quick}>
    <p className={styles.quickTitle}>快捷登录</p>
    <button type="button" className={styles.wechat} aria-label="微信登录" onClick={onTap}>
      <WeChatIcon />
    </button>
  </div>
)
