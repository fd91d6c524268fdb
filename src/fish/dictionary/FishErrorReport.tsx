import { X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { WideButton } from '../../common/controls/WideButton'
import { showPanel } from '../../common/popups/dialogs'
import styles from './FishErrorReport.module.css'
import { FishErrorReportModel } from './FishErrorReportModel'

/** Lets the user say what is wrong with a species' entry. */
export async function reportFishError(fishId: string) {
  const model = await FishErrorReportModel.open(fishId)
  await showPanel(close => <FishErrorReport model={model} close={() => close()} />)
}

interface FishErrorReportProps {
  model: FishErrorReportModel
  close: () => void
}

const FishErrorReport = observer(({ model, close }: FishErrorReportProps) => {
  const confirm = async () => {
    if (await model.submit()) close()
  }
  return (
    <>
      <header className={styles.header}>
        <h2>报错内容</h2>
        <button type="button" aria-label="关闭" onClick={close}>
          <X />
        </button>
      </header>
      <AppTextField
        multiline
        rows={6}
        maxLength={500}
        hintText="输入具体错误"
        value={model.note}
        onChanged={model.setNote}
      />
      <WideButton className={styles.confirm} disabled={model.sending.busy} onClick={confirm}>
        确认
      </WideButton>
    </>
  )
})
