import { observer } from 'mobx-react-lite'
import { OneAtATime } from '../../common/oneAtATime'
import { usePageModel } from '../../navigation/PageLife'
import { acceptPrivacy } from './agree'
import styles from './agreement.module.css'

export const AgreeButton = observer(({ report }: { report: boolean }) => {
  const agreeing = usePageModel(life => ({
    step: new OneAtATime(),
    accept: () => acceptPrivacy(life, report),
  }))
  return (
    <button
      type="button"
      className={styles.agree}
      disabled={agreeing.step.busy}
      onClick={() => agreeing.step.run(agreeing.accept)}
    >
      {agreeing.step.busy ? '正在准备...' : '同意并继续'}
    </button>
  )
})
