/*
 * Draws the bell that opens the message list, with a badge for what is unread. The button keeps no
 * number of its own: it tells the shared `unreadMessages` to renew and, as an observer, draws
 * again when that count changes. Every other place that reads the store therefore shows the same
 * number.
 */
import { Bell } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { usePageLife } from '../../common/PageLife'
import { pushRoute } from '../../navigation/stack'
import { session } from '../../store/session'
import styles from './MessageCenterButton.module.css'
import { unreadMessages } from './unreadMessages'

/** The bell of a page's header, with the number of unread messages. */
export const MessageCenterButton = observer(() => {
  const life = usePageLife()
  // The id is the effect's key, so the count is asked for when a user appears or another takes his
  // place, not at each redraw.
  const userId = session.signedIn ? session.userId : undefined
  useEffect(() => {
    if (userId !== undefined) void unreadMessages.renew()
  }, [userId])
  useEffect(() => life.onShownAgain(unreadMessages.renew), [life])
  const { count } = unreadMessages
  return (
    <HeaderAction label="消息通知" onClick={() => pushRoute('/messages')}>
      <span className={styles.bell}>
        <Bell />
        {count > 0 && <span className={styles.count}>{count > 99 ? '99+' : count}</span>}
      </span>
    </HeaderAction>
  )
})
