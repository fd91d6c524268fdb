/*
 * Draws the comments of a catch: a header with their number and a choice of order, then the list
 * with its replies. All that lasts lies in `CommentsModel`, and taps go back to it as `sortBy`,
 * `compose` and `praise`. The parts are observers, so they redraw when what they read from the
 * model changes. Just the open or closed state of the order menu is kept here.
 */
import { ArrowUpDown, Check } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { timeAgo } from '../../caught/catchTime'
import { Avatar } from '../../common/controls/Avatar'
import { SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { LongList } from '../../common/loading/LongList'
import { FailedView, LoadingView } from '../../common/loading/waitingViews'
import { useBackKey } from '../../common/popups/useBackKey'
import { PersonName } from '../../community/PersonName'
import type { CommentOrder } from '../api'
import { PraiseButton } from '../PraiseButton'
import { commentPraises } from '../praises'
import styles from './CatchComments.module.css'
import type { CommentsModel } from './CommentsModel'
import type { CatchComment, CommentReply } from './catchComment'

/** `count` is what the catch itself says, until the comments are there. */
export const CatchComments = observer(({ model, count }: { model: CommentsModel; count?: number }) => (
  <SoftCard className={styles.comments}>
    <Header model={model} count={model.total ?? count} />
    <CommentList model={model} />
  </SoftCard>
))

/**
 * The number is what the server is asked for: 1 puts the newest first, 0 the oldest.
 */
const orders: [CommentOrder, string][] = [
  [1, '按倒序'],
  [0, '按正序'],
]

/**
 * The count falls back twice: the model's total, then what the catch itself says, then a dash. A
 * total of 0 is a real answer and stays.
 */
const Header = observer(({ model, count }: { model: CommentsModel; count?: number }) => {
  const [choosing, setChoosing] = useState(false)
  // While the menu is open, the back key closes it.
  useBackKey(choosing, () => setChoosing(false))
  // Takes the order first and gives the handler for its button. The menu closes before the model
  // is told, also when the order chosen is the present one.
  const choose = (order: CommentOrder) => () => {
    setChoosing(false)
    model.sortBy(order)
  }
  // The second button, beside the choices, closes the menu without sorting. Which choice is ticked
  // follows `model.order` and not a state of its own, so menu and list can't disagree.
  return (
    <header className={styles.header}>
      <button
        type="button"
        className={styles.count}
        aria-expanded={choosing}
        onClick={() => setChoosing(!choosing)}
      >
        共 {count ?? dash} 条评论
        <ArrowUpDown />
      </button>
      {choosing && (
        <>
          <button
            type="button"
            className={styles.beside}
            aria-label="关闭"
            onClick={() => setChoosing(false)}
          />
          <div className={styles.orders}>
            {orders.map(([order, label]) => (
              <button
                key={label}
                type="button"
                className={styles.order}
                aria-pressed={order === model.order}
                onClick={choose(order)}
              >
                {label}
                {order === model.order && <Check className={styles.check} />}
              </button>
            ))}
          </div>
        </>
      )}
    </header>
  )
})

const CommentList = observer(({ model }: { model: CommentsModel }) => {
  const { list } = model
  // Failure and loading are dealt with first, so that "empty" below speaks of an answer that has
  // arrived, and not of one still awaited.
  if (list.status === 'failed') return <FailedView message={list.message} retry={list.reload} />
  if (list.status === 'loading') return <LoadingView />
  // `compose` without an argument writes about the catch itself; the answers further down pass
  // along whose words they mean.
  if (list.empty) {
    return (
      <button type="button" className={styles.first} onClick={() => model.compose()}>
        快来抢沙发！
      </button>
    )
  }
  // Loading a further page shows as `list.loading` and not as the status, so the comments stay in
  // view meanwhile. The button is disabled for that time, which keeps a second tap from asking
  // again.
  return (
    <>
      <LongList items={list.items}>
        {comment => <Comment key={comment.id} comment={comment} model={model} />}
      </LongList>
      {list.more && (
        <button
          type="button"
          className={styles.more}
          disabled={list.loading === 'next'}
          onClick={() => list.next()}
        >
          {list.loading === 'next' ? '加载中...' : '加载更多'}
        </button>
      )}
    </>
  )
})

/**
 * Replies beyond these are left out of the list, with nothing to say that there are more.
 */
const repliesShown = 2

const Comment = observer(({ comment, model }: { comment: CatchComment; model: CommentsModel }) => {
  // `comment` is the one under which the answer will stand, `by` the words that are answered. For
  // the comment itself both are the same; for a reply, `by` is the reply, while `comment` stays
  // the one above it. `sendComment` takes the parent's id from the first and the person to remind
  // from the second.
  const answer = (by: CommentReply) => () => void model.compose({ comment, by })
  return (
    <article className={styles.comment}>
      <Said by={comment} sign={model.signOf(comment)} onAnswer={answer(comment)}>
        {comment.content}
      </Said>
      <PraiseButton
        className={styles.praise}
        praises={commentPraises}
        thing={comment}
        onPraise={() => model.praise(comment)}
      />
      {comment.replies.slice(0, repliesShown).map((reply, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: replies have no id
        <div key={index} className={styles.reply}>
          <Said by={reply} sign={model.signOf(reply)} onAnswer={answer(reply)}>
            {reply.remindUserNickname && <small>回复 {reply.remindUserNickname}: </small>}
            {reply.content}
          </Said>
        </div>
      ))}
    </article>
  )
})

interface SaidProps {
  /**
   * A whole comment fits here as well as a reply, so both are drawn by the same component.
   */
  by: CommentReply
  sign?: string
  onAnswer: () => void
  /**
   * What was said, put together by the caller: a reply may have the name of the person it answers
   * in front.
   */
  children: ReactNode
}

/**
 * Each detail of the speaker may be missing. Without a nickname the avatar gets no initial and the
 * name reads "匿名钓友"; a missing time or city leaves out its element, while the button to answer is
 * there in any case.
 */
const Said = observer(({ by, sign, onAnswer, children }: SaidProps) => {
  const { avatar, nickname, createTime, inCity } = by
  return (
    <>
      <Avatar className={styles.avatar} url={avatar} fallback={nickname?.slice(0, 1)} />
      <div className={styles.said}>
        <PersonName name={nickname ?? '匿名钓友'} sign={sign} />
        <p>{children}</p>
        <footer>
          {createTime && <time>{timeAgo(createTime)}</time>}
          {inCity && <span>{inCity}</span>}
          <button type="button" className={styles.answer} onClick={onAnswer}>
            回复
          </button>
        </footer>
      </div>
    </>
  )
})
