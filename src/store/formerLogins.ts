import { autorun } from 'mobx'
import { text } from '../base/readers'
import { deployment } from '../platform/deployment'
import { preference } from '../store/preferences'
import { session } from '../store/session'

const byWeChat = '微信'

const loginNote = (userId: string) => preference(`account_phone@${userId}`, text)

/**
 * How an account has signed in on this phone: by a number, of which the middle is masked, or by "微信". Missing where the
 * server doesn't tell. It outlasts the login, to know the user again who has got another account.
 */
export const loginOf = (userId: string): string | undefined => loginNote(userId).get()

/** Only our own server tells the number, and has none of whoever signs in by WeChat. */
const loginNow = () =>
  session.user?.phone ?? (deployment.ownServer && session.signedIn ? byWeChat : undefined)

export const noteLogins = () =>
  autorun(() => {
    const { id } = session.user ?? {}
    const login = loginNow()
    if (id && login) void loginNote(id).set(login)
  })
