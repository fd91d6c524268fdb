/*
 * The form for a reply: text, photos and the button that sends them. The composer holds all of it,
 * so the form only shows its state and passes input back; `submit` belongs to the caller. While a
 * reply is on its way, the send button shows the progress text of the draft instead of its label.
 */
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { WideButton } from '../../common/controls/WideButton'
import { AttachedPhotoRow } from '../../media/AttachedPhotoGrid'
import { ticketLimits } from '../../shared/formLimits'
import type { TicketComposer } from './TicketComposer'
import styles from './TicketForm.module.css'

/** Stays below the conversation. */
export const ReplyComposer = observer(
  ({ composer, submit }: { composer: TicketComposer; submit: () => void }) => {
    const { content, photos, draft } = composer
    const count = photos.photos.length
    // `inert` shuts the whole form, text field included, while the draft rests. `canSend` blocks
    // only the two buttons, so the text may still be edited then.
    return (
      <div className={styles.composer} inert={draft.isResting}>
        <AppTextField
          multiline
          rows={2}
          className={styles.reply}
          hintText="回复内容（可选图片）"
          maxLength={ticketLimits.longest}
          value={content}
          onChanged={composer.write}
        />
        {count > 0 && (
          <>
            <p className={styles.count}>
              已添加 {count}/{photos.most} 张图片
            </p>
            <AttachedPhotoRow photos={photos} />
          </>
        )}
        <div className={styles.buttons}>
          <WideButton look="outlined" disabled={!draft.canSend} onClick={photos.add}>
            添加图片
          </WideButton>
          <WideButton disabled={!draft.canSend} onClick={submit}>
            {draft.sendingText ?? '提交回复'}
          </WideButton>
        </div>
      </div>
    )
  },
)
