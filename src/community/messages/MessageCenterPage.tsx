/*
 * Shows the messages as cards, under a line with the unread and total numbers. The rows and the
 * actions come from a model tied to the life of the page, while the unread number comes from the
 * shared store. A tap on a card goes to the model, which marks the message and opens its ticket if
 * it has one.
 */
import { MailOpen } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { PagedView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { formatMessageTime } from '../../common/timeAgo'
import { MessageCenterModel } from './MessageCenterModel'
import styles from './MessageCenterPage.module.css'
import { isUnread, type MessageItem } from './messageItem'
import { unreadMessages } from './unreadMessages'

export const MessageCenterPage = observer(() => {
  const model = usePageModel(life => new MessageCenterModel(life))
  const { messages, markingAll } = model
  // The unread count plays no part: the button stays usable when each loaded row is read, as pages
  // not yet loaded may hold unread ones.
  const nothingToMark = messages.items.length === 0 || markingAll.busy
  // Not counted from the rows, which may be just the first pages. The total beside it is never
  // below the number of rows: a total of 0 with 20 rows loaded reads 20.
  const { count } = unreadMessages
  return (
    <Page
      title="消息通知"
      actions={<HeaderAction label="全部已读" disabled={nothingToMark} onClick={model.markAllRead} />}
      onRefresh={model.refresh}
    >
      {messages.status === 'loaded' && (
        <p className={styles.summary}>
          <MailOpen />
          工单消息
          <span data-unread={count > 0}>
            未读 {count} / 共 {Math.max(messages.total, messages.items.length)}
          </span>
        </p>
      )}
      <PagedView
        list={messages}
        empty="暂无消息"
        emptyHint={<p className={styles.hint}>有新的工单通知时会显示在这里</p>}
      >
        {message => (
          <MessageCard key={message.id} message={message} onClick={() => model.openMessage(message)} />
        )}
      </PagedView>
    </Page>
  )
})

/**
 * Marking puts a new object in place of the message, so the card gets a new prop and drops its
 * unread style.
 */
const MessageCard = observer(({ message, onClick }: { message: MessageItem; onClick: () => void }) => (
  <SoftCard className={`${styles.message} ${isUnread(message) ? styles.unread : ''}`} onClick={onClick}>
    <span className={styles.title}>
      <strong>{message.title}</strong>
      <time>{formatMessageTime(message.createTime)}</time>
    </span>
    <span className={styles.content}>{message.content}</span>
  </SoftCard>
))
