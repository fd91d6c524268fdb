import { UserRound } from 'lucide-react'
import { Avatar } from '../../common/controls/Avatar'
import { PillTag, SoftCard } from '../../common/controls/cards'
import { PhotoTile } from '../../common/controls/PhotoTile'
import { formatMoment } from '../../common/format'
import { openImageViewer } from '../../media/pages'
import styles from './TicketEntry.module.css'
import type { TicketRecord } from './ticketRecord'

/** Who wrote it and when, what it says and shows. */
export const TicketEntry = ({ entry, official }: { entry: TicketRecord; official?: boolean }) => {
  const { avatarUrl, nickName, isStaff, createTime, content, pictures } = entry
  return (
    <SoftCard className={styles.entry}>
      <header className={styles.author}>
        <Avatar whole className={styles.avatar} url={avatarUrl} fallback={<UserRound />} />
        <div>
          <span className={styles.name} data-staff={isStaff}>
            <strong>{nickName}</strong>
            {isStaff && <small>管理员</small>}
          </span>
          <time>{formatMoment(createTime * 1000)}</time>
        </div>
        {official && <PillTag>官方回复</PillTag>}
      </header>
      {content && <p className={styles.content}>{content}</p>}
      {pictures.length > 0 && (
        <div className={styles.pictures}>
          {pictures.map((picture, index) => (
            <PhotoTile key={picture} address={picture} onClick={() => openImageViewer(pictures, index)} />
          ))}
        </div>
      )}
    </SoftCard>
  )
}
