/*
 * Puts together the user's own page: the profile card, the counts, the hints on syncing, the
 * shortcuts, the services and the way out of the account. The model loads the stores and renews
 * the profile, while the page reads the session directly, so the buttons at the bottom change with
 * the login. The same page serves as a tab and as a page of its own.
 */
import { observer } from 'mobx-react-lite'
import { SectionHeading } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { MessageCenterButton } from '../../community/messages/MessageCenterButton'
import { pushRoute } from '../../navigation/stack'
import { CloudHint, UnsentHint } from '../../objects/sync/CloudButtons'
import { deployment } from '../../platform/deployment'
import { session } from '../../store/session'
import { confirmSignOut } from '../confirmSignOut'
import { OwnThings } from './OwnThings'
import { QuickEntries } from './QuickEntries'
import { Services } from './Services'
import { UserCard } from './UserCard'
import { UserCenterModel } from './UserCenterModel'
import styles from './UserCenterPage.module.css'

/**
 * With neither property given, the page stands on its own: it shows the way back and pushes the
 * toolbox as a route.
 */
interface UserCenterProps {
  /** Shown as the main screen's last tab: without a way back, and staying after a logout. */
  inTab?: boolean
  /** The main screen has the toolbox as a tab of its own. */
  openToolbox?: () => void
}

export const UserCenterPage = observer(({ inTab = false, openToolbox }: UserCenterProps) => {
  const model = usePageModel(life => new UserCenterModel(life))
  // The answer is true only after the sign-out has finished, so a user who declines, or whose
  // things did not all go up, stays on the page. In a tab the question is asked all the same, but
  // nothing is closed afterwards.
  const signOut = async () => {
    if ((await confirmSignOut()) && !inTab) model.back()
  }
  // A failed reading adds a line with its message and leaves the rest of the page usable.
  return (
    <Page title="个人中心" showBack={!inTab} onBack={() => model.back()} actions={<MessageCenterButton />}>
      <UserCard />
      <OwnThings />
      {model.reading.status === 'failed' && (
        <p className={styles.unread}>标记、测量和轨迹无法读取：{model.reading.message}</p>
      )}
      <UnsentHint />
      <CloudHint />
      <SectionHeading title="常用功能" />
      <QuickEntries openToolbox={openToolbox ?? (() => void pushRoute('/toolbox'))} />
      <SectionHeading title="服务与设置" />
      <Services />
      {session.signedIn ? (
        <>
          <WideButton look="outlined" className={styles.wide} onClick={signOut}>
            退出登录
          </WideButton>
          <button type="button" className={styles.quiet} onClick={() => pushRoute('/destroy-account')}>
            账号注销
          </button>
        </>
      ) : (
        <WideButton look="outlined" className={styles.wide} onClick={() => pushRoute('/login')}>
          去登录
        </WideButton>
      )}
      {deployment.filingNumber && <p className={styles.filing}>备案号：{deployment.filingNumber}</p>}
    </Page>
  )
})
