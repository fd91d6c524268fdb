/*
 * Draws the form for a new ticket from a TicketCreateModel. The footer button stays disabled until
 * the composer has loaded and its draft can be sent, and it shows the draft's sendingText while
 * there is one. The fields stand inside LoadView and pass each edit to the composer's write. Both
 * write and submit are handed over without their object, so they must stay bound to it.
 */
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { AttachedPhotoGrid } from '../../media/AttachedPhotoGrid'
import { ticketLimits } from '../../shared/formLimits'
import { TicketCreateModel } from './TicketCreateModel'
import styles from './TicketForm.module.css'

/** Tells the support staff of a problem. Closes with true once it has gone out. */
export const TicketCreatePage = observer(() => {
  const model = usePageModel(life => new TicketCreateModel(life))
  // An unknown staff value is neither true nor false: the note about missing staff needs exactly
  // false, and the hint promises quick help for a true value only, so until the answer is there
  // the page claims neither.
  const { composer, staff } = model
  return (
    <Page
      title="提交工单"
      footer={
        <WideButton disabled={!composer.value?.draft.canSend} onClick={model.submit}>
          {composer.value?.draft.sendingText ?? '提交工单'}
        </WideButton>
      }
      bare
    >
      <LoadView state={composer}>
        {({ content, write, photos, draft }) => (
          <CardColumn resting={draft.isResting}>
            {staff.value === false && (
              <p className={styles.unstaffed}>目前还没有客服。工单会先保存，等有了客服再处理。</p>
            )}
            <SoftCard title="问题描述" trailing="必填">
              <AppTextField
                multiline
                rows={6}
                className={styles.problem}
                label="问题描述"
                hintText={`请描述你遇到的问题${staff.value ? '，我们会尽快处理' : ''}`}
                maxLength={ticketLimits.longest}
                showCounter
                value={content}
                onChanged={write}
              />
            </SoftCard>
            <SoftCard title={`附件图片（选填，最多${photos.most}张）`}>
              <AttachedPhotoGrid photos={photos} />
            </SoftCard>
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})
