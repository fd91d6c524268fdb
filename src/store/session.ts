import { reaction, runInAction } from 'mobx'
import { makeModel } from '../base/model'
import {
  anyRecord,
  type LooseRecord,
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  yesNo,
} from '../base/readers'
import { headerWord, preference } from './preferences'
import { findOwners } from './recordOwner'
import { readSecret, removeSecret, writeSecret } from './secrets'

const storedUser = preference('user_info', anyRecord)
const storedLogin = preference('is_logged_in', yesNo, false)
const storedIsNew = preference('is_reg', yesNo, false)

const userFields = {
  id: textOrEmpty,
  nickName: orElse(named(['nickName', 'nickname'], text), ''),
  avatarUrl: textOrEmpty,
  province: optional(text),
  city: optional(text),
  admin: orElse(yesNo, false),
  /** Its middle is masked. Only our own server tells it, and has none of whoever signs in by WeChat. */
  phone: optional(text),
}
const readUser = record(userFields)
type SignedInUser = RecordOf<typeof userFields>

const readLogin = record({
  token: headerWord,
  isReg: value => value === true || value === 1,
  id: textOrEmpty,
  nickName: textOrEmpty,
  avatarUrl: textOrEmpty,
  admin: value => value ?? 0,
  pid: textOrEmpty,
  phone: optional(text),
})

/** In place of the number of an account. */
export const guestId = 'guest_local'

/** Who is signed in. Observable, so that every page follows a login and its end. */
class Session {
  token = ''

  constructor() {
    makeModel(this)
  }

  get signedIn(): boolean {
    return this.token !== '' && storedLogin.get()
  }

  /** The account was made by the present login. */
  get isNew(): boolean {
    return this.signedIn && storedIsNew.get()
  }

  get user(): SignedInUser | undefined {
    return this.signedIn ? readUser(storedUser.get() ?? {}) : undefined
  }

  /** To whom the records on this phone belong. */
  get userId(): string {
    return text(storedUser.get()?.id) ?? guestId
  }

  async restore() {
    const token = headerWord(await readSecret('user_token')) ?? ''
    runInAction(() => (this.token = token))
  }

  /** `data` is what every way to sign in answers. Either all of it is kept, or nobody is signed in. */
  async saveLoginResult(data: unknown) {
    const login = readLogin(data)
    if (!login) throw new Error('登录失败')
    await findOwners()
    const { token, ...user } = login
    const kept = await Promise.all([
      writeSecret('user_token', token),
      storedUser.set(user),
      storedIsNew.set(user.isReg),
      storedLogin.set(true),
    ])
    if (kept.includes(false)) {
      await this.logout()
      throw new Error('保存用户信息失败')
    }
    runInAction(() => {
      this.token = token
    })
  }

  /** Takes over newer fields, except for the id, unless this user has left meanwhile. */
  async mergeUserInfo(userId: string, { token: _, id: __, ...fields }: LooseRecord) {
    if (!this.signedIn || this.userId !== userId) return
    const told = Object.entries(fields).filter(([, value]) => value !== null && value !== undefined)
    await storedUser.set({ ...storedUser.get(), ...Object.fromEntries(told) })
  }

  async logout() {
    this.token = ''
    // First what lies beside the note of whose records are shown: written in their order, none is kept without the other.
    await Promise.all([storedUser.remove(), storedLogin.set(false)])
    await removeSecret('user_token')
  }
}

export const session = new Session()

/** The account for which the server answers, or `guest`, who gets less. */
export const callerNow = () => (session.signedIn ? session.userId : 'guest')

/** Runs each time that somebody signs in or out, until the given function is called. */
export const whenUserChanges = (run: () => unknown) => reaction(callerNow, () => void run())
