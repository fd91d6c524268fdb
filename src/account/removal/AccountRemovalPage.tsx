import { observer } from 'mobx-react-lite'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { askQuestion } from '../../common/popups/dialogs'
import { AccountRemovalModel } from './AccountRemovalModel'
import styles from './AccountRemovalPage.module.css'

export const AccountRemovalPage = observer(() => {
  const model = usePageModel(
    life => new AccountRemovalModel(life, question => askQuestion({ ...question, destructive: true })),
  )
  const { busy } = model.removing
  return (
    <Page title="注销账号">
      <div className={styles.page}>
        <section className={styles.notice}>
          <h2>注销须知</h2>
          <p>注销后身份信息与账号数据将被永久清除，无法恢复。</p>
        </section>
        <WideButton look="danger" className={styles.remove} disabled={busy} onClick={() => model.start()}>
          {busy ? '注销中' : '注销账号'}
        </WideButton>
      </div>
    </Page>
  )
})
