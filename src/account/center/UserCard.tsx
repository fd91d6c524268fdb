/*
 * Draws the head of the user's page from the session: picture, name and a hint when somebody is
 * signed in, an invitation to log in otherwise. The large button leads to the profile or to the
 * login accordingly, and only without a user is there a second login button.
 */
import { observer } from 'mobx-react-lite'
import { Avatar } from '../../common/controls/Avatar'
import { absoluteImageUrl } from '../../common/imageUrl'
import { pushRoute } from '../../navigation/stack'
import { session } from '../../store/session'
import styles from './UserCard.module.css'

/** Who is signed in, or the way to the login. */
export const UserCard = observer(() => {
  // A user whose nickName is empty still counts as signed in and is shown as '已登录用户'.
  const { user } = session
  return (
    <section className={styles.card}>
      <button
        type="button"
        className={styles.who}
        onClick={() => pushRoute(user ? '/edit-profile' : '/login')}
      >
        <Avatar whole className={styles.avatar} url={absoluteImageUrl(user?.avatarUrl)} />
        <span className={styles.texts}>
          <strong className={styles.name}>{user ? user.nickName || '已登录用户' : '未登录用户'}</strong>
          <span className={styles.hint}>{user ? '今日适合整理钓点与记录' : '登录后可同步你的数据'}</span>
        </span>
      </button>
      {!user && (
        <button type="button" className={styles.login} onClick={() => pushRoute('/login')}>
          立即登录
        </button>
      )}
    </section>
  )
})
