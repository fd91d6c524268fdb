import { CircleAlert } from 'lucide-react'
import { Page } from '../common/controls/Page'
import { goTo } from '../navigation/stack'
import styles from './ErrorPage.module.css'

/** For a path that leads nowhere. */
export function ErrorPage({ message = '未知错误' }: { message?: string }) {
  return (
    <Page title="找不到页面">
      <div className={styles.body}>
        <CircleAlert className={styles.icon} />
        <h2 className={styles.title}>找不到页面</h2>
        <p className={styles.message}>{message}</p>
        <button type="button" className={styles.home} onClick={() => goTo('/main')}>
          回到首页
        </button>
      </div>
    </Page>
  )
}
