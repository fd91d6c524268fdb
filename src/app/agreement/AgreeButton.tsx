/*
 * A button that accepts the privacy terms and then lets the app get ready. The runner and the
 * action live in the page's model, so `busy` outlasts redraws and disables the button meanwhile.
 */
import { observer } from 'mobx-react-lite'
import { WideButton } from '../../common/controls/WideButton'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { usePageModel } from '../../common/PageLife'
import { acceptPrivacy } from './agree'

export const AgreeButton = observer(({ report }: { report: boolean }) => {
  const agreeing = usePageModel(life => ({
    step: new OneAtATime(),
    accept: () => acceptPrivacy(life, report),
  }))
  return (
    <WideButton disabled={agreeing.step.busy} onClick={() => agreeing.step.run(agreeing.accept)}>
      {agreeing.step.busy ? '正在准备...' : '同意并继续'}
    </WideButton>
  )
})
