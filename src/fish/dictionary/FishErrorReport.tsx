/*
 * Opens a panel in which the user describes an error in a species' entry. The panel is no page, so
 * reportFishError makes a PageLife of its own for the model and ends it when showPanel is done.
 */
import { X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { WideButton } from '../../common/controls/WideButton'
import { PageLife } from '../../common/PageLife'
import { showPanel } from '../../common/popups/dialogs'
import styles from './FishErrorReport.module.css'
import { FishErrorReportModel } from './FishErrorReportModel'

/** Lets the user say what is wrong with a species' entry. */
export async function reportFishError(fishId: string) {
  // The life needs a way to close the panel before there is one. Its callback looks up this
  // variable when called, so it reaches the real function once that is assigned below.
  let close = () => {}
  const life = new PageLife(() => close())
  const model = await FishErrorReportModel.open(life, fishId)
  await showPanel(closePanel => {
    close = closePanel
    return <FishErrorReport model={model} close={close} />
  })
  life.end()
}

/**
 * While the draft rests, the field is inert and takes neither focus nor typing, but the close
 * button stays outside and usable.
 */
const FishErrorReport = observer(({ model, close }: { model: FishErrorReportModel; close: () => void }) => {
  const { draft } = model
  return (
    <>
      <header className={styles.header}>
        <h2>报错内容</h2>
        <button type="button" aria-label="关闭" onClick={close}>
          <X />
        </button>
      </header>
      <div inert={draft.isResting}>
        <AppTextField
          multiline
          rows={6}
          maxLength={500}
          hintText="输入具体错误"
          value={model.note}
          onChanged={model.setNote}
        />
      </div>
      <WideButton className={styles.confirm} disabled={!draft.canSend} onClick={model.submit}>
        {draft.sendingText ?? '确认'}
      </WideButton>
    </>
  )
})
