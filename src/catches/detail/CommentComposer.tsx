/*
 * Lets the user write and send a comment, with its whole state kept in `CommentsModel`. Closing
 * only ends `composing`, so the words stay in the draft. The keyboard can submit while the button
 * is disabled, which is why `send` checks for empty words itself.
 */
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { BottomSheet } from '../../common/popups/BottomSheet'
import { longestComment } from '../../shared/formLimits'
import styles from './CommentComposer.module.css'
import type { CommentsModel } from './CommentsModel'

/** Slides up over the page; `author` is whose catch it is. */
export const CommentComposer = observer(({ model, author }: { model: CommentsModel; author?: string }) => {
  // Missing when the catch itself is commented on, or when whoever is answered has no name; the
  // hint then names the catch's author, if known.
  const answered = model.answered?.by.nickname
  return (
    <BottomSheet visible={model.composing} onClose={model.closeComposer}>
      <div className={styles.row}>
        <AppTextField
          autoFocus
          className={styles.field}
          value={model.content}
          maxLength={longestComment}
          hintText={answered ? `回复给${answered}...` : author ? `评论给${author}...` : '说点什么...'}
          onChanged={model.write}
          onSubmitted={model.send}
        />
        <button
          type="button"
          className={styles.send}
          disabled={model.content.trim() === '' || model.isSending}
          onClick={model.send}
        >
          {model.isSending ? '发送中' : '发送'}
        </button>
      </div>
    </BottomSheet>
  )
})
