/*
 * Shows the account that would go and what goes with it, and starts its removal on a tap. The
 * page's model counts the belongings and asks the questions, and the page redraws as these results
 * come in. The account itself is read straight from the session.
 */
import { observer } from 'mobx-react-lite'
import { Avatar } from '../../common/controls/Avatar'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { absoluteImageUrl } from '../../common/imageUrl'
import { usePageModel } from '../../common/PageLife'
import { askQuestion } from '../../common/popups/dialogs'
import { session } from '../../store/session'
import { AccountRemovalModel } from './AccountRemovalModel'
import styles from './AccountRemovalPage.module.css'

export const AccountRemovalPage = observer(() => {
  const model = usePageModel(
    life => new AccountRemovalModel(life, question => askQuestion({ ...question, destructive: true })),
  )
  // Undefined until the count has ended; an empty text leaves the paragraph out as well.
  const { belongings } = model
  // Comes from a runner that all models of this page share, so a page opened anew during a removal
  // has its button disabled too.
  const { busy } = model.removing
  return (
    <Page title="注销账号">
      <div className={styles.page}>
        <Account />
        <section className={styles.notice}>
          <h2>注销须知</h2>
          <p>注销后身份信息与账号数据将被永久清除，无法恢复。</p>
          {belongings && <p>一起清除的还有{belongings}，以及它们的照片。</p>}
        </section>
        <WideButton look="danger" className={styles.remove} disabled={busy} onClick={() => model.start()}>
          {busy ? '注销中' : '注销账号'}
        </WideButton>
      </div>
    </Page>
  )
})

/** Whoever has two accounts in the family must see which one goes. */
const Account = observer(() => {
  const { user } = session
  return (
    <section className={styles.account}>
      <Avatar url={absoluteImageUrl(user?.avatarUrl)} />
      <div>
        <strong>{user?.nickName}</strong>
        {user?.phone && <p>{user.phone}</p>}
      </div>
    </section>
  )
})
