/*
 * Tells that a page was not found, with a message from the caller or a default one, and offers a
 * button to the main screen. The heading stays the same whatever the message says.
 */
import { CircleAlert } from 'lucide-react'
import { Page } from '../common/controls/Page'
import { goTo } from '../navigation/stack'
import styles from './ErrorPage.module.css'

/** For a path that the app doesn't know. */
export function ErrorPage({ message = 'Unknown error' }: { message?: string }) {
  return (
    <Page title="Page Not Found">
      <div className={styles.body}>
        <CircleAlert className={styles.icon} />
        <h2 className={styles.title}>Page Not Found</h2>
        <p className={styles.message}>{message}</p>
        <button type="button" className={styles.home} onClick={() => goTo('/main')}>
          Go Home
        </button>
      </div>
    </Page>
  )
}
