/*
 * Shows one published catch as a card: its author, text and photo, and a foot with praise, the
 * number of comments and the fish. The author line and fishText both collect optional parts and
 * drop the empty ones before joining, so no stray separators remain: a catch with a count of 3 but
 * no weight reads 鲫鱼 3尾. Praise goes through the shared catchPraises, which is given the request
 * to send.
 */
import { MessageCircle } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { praiseCatch } from '../../catches/api'
import { PraiseButton } from '../../catches/PraiseButton'
import { catchPraises } from '../../catches/praises'
import { type CatchSummary, estimateMark } from '../../caught/catchSummary'
import { timeAgo } from '../../caught/catchTime'
import { Avatar } from '../../common/controls/Avatar'
import { SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { dash, levelText } from '../../common/format'
import { uncutUrl500 } from '../../common/imageUrl'
import styles from './CatchCard.module.css'

/** A catch as its angler published it. */
export const CatchCard = observer(({ shown, onOpen }: { shown: CatchSummary; onOpen: () => void }) => {
  const { id, nickName, avatarUrl, level, userCity, createTime, content, photo } = shown
  // Level is compared with undefined so that level 0 still gets its text, while a missing city or
  // time is filtered out below. Without a city, only level and age are joined by the dot.
  const author = [level !== undefined && levelText(level), userCity, createTime && timeAgo(createTime)]
  // The button that opens the catch is empty and stands beside the content, not around it, because
  // HTML allows no button inside another and the foot has one for praise. Its label is therefore
  // all that a screen reader has to go by.
  return (
    <SoftCard className={styles.card}>
      <button
        type="button"
        className={styles.open}
        aria-label={`查看渔获 ${shown.fishName ?? ''}`}
        onClick={onOpen}
      />
      <header className={styles.author}>
        <Avatar className={styles.avatar} url={avatarUrl} fallback={nickName?.slice(0, 2)} />
        <div>
          <h3>{nickName ?? '匿名钓友'}</h3>
          <p>{author.filter(Boolean).join(' · ')}</p>
        </div>
      </header>
      {content && <p className={styles.content}>{content}</p>}
      {photo && (
        <div className={styles.photo}>
          <Photo address={uncutUrl500(photo)} />
        </div>
      )}
      <footer className={styles.foot}>
        <PraiseButton
          className={styles.praise}
          praises={catchPraises}
          thing={shown}
          onPraise={() => catchPraises.praise(shown, () => praiseCatch(id))}
        />
        <span className={styles.comments}>
          <MessageCircle />
          {shown.commentNum ?? dash}
        </span>
        <span className={styles.fish}>{fishText(shown)}</span>
      </footer>
    </SoftCard>
  )
})

/** "鲫鱼 3尾 1.5公斤" */
const fishText = ({ fishName, count, weight, isWeightEstimated }: CatchSummary) =>
  [fishName, count && `${count}尾`, weight && `${estimateMark(isWeightEstimated)}${weight}公斤`]
    .filter(Boolean)
    .join(' ')
