/*
 * Draws one card for a ticket or a reply, with its author, time, text and pictures. The name is
 * marked by the entry's own isStaff, while the tag for an official reply depends on the separate
 * official prop, which a caller leaves out for the ticket itself.
 */
import { UserRound } from 'lucide-react'
import { Avatar } from '../../common/controls/Avatar'
import { PillTag, SoftCard } from '../../common/controls/cards'
import { formatMoment } from '../../common/format'
import { Thumbnails } from '../../media/Thumbnails'
import { PersonName } from '../PersonName'
import styles from './TicketEntry.module.css'
import type { TicketRecord } from './ticketRecord'

/** Who wrote it and when, what it says and shows. */
export const TicketEntry = ({ entry, official }: { entry: TicketRecord; official?: boolean }) => {
  // createTime is in seconds and formatMoment is given milliseconds, so 1700000000 becomes
  // 1700000000000. An empty content draws no paragraph.
  const { avatarUrl, nickName, isStaff, createTime, content, pictures } = entry
  return (
    <SoftCard className={styles.entry}>
      <header className={styles.author}>
        <Avatar whole className={styles.avatar} url={avatarUrl} fallback={<UserRound />} />
        <div>
          <span className={styles.name} data-staff={isStaff}>
            <PersonName name={nickName} sign={isStaff && '管理员'} />
          </span>
          <time>{formatMoment(createTime * 1000)}</time>
        </div>
        {official && <PillTag>官方回复</PillTag>}
      </header>
      {content && <p className={styles.content}>{content}</p>}
      <Thumbnails photos={pictures} className={styles.pictures} />
    </SoftCard>
  )
}
