import { askQuestion } from '../../common/popups/dialogs'
import styles from './askConsent.module.css'

/** Asks whoever signs in without having ticked the row. */
export const askConsent = () =>
  askQuestion({
    title: '温馨提示',
    content: (
      <p className={styles.question}>
        请您阅读并同意<b>《用户协议》</b>和<b>《隐私政策》</b>后继续使用我们的服务
      </p>
    ),
    confirm: '同意',
    cancel: '不同意',
  })
