import { when } from 'mobx'
import { listOf, text } from '../../base/readers'
import { countUnsentCatches } from '../../catches/unpublished'
import { attempt } from '../../common/popups/attempt'
import { askYesOrNo } from '../../common/popups/dialogs'
import { toastRead } from '../../common/popups/toast'
import { countThingsOf, thingsText } from '../../objects/ownThings'
import { logWarning } from '../../platform/log'
import { loginOf } from '../../store/formerLogins'
import { preference } from '../../store/preferences'
import { accountOf, goneAccounts, isGuestsOwn, recordOwner } from '../../store/recordOwner'
import { ownersHere } from '../../store/recordRows'
import { session } from '../../store/session'
import { fetchGoneAccounts } from '../api'
import { takeOver } from './takeOver'

/**
 * Accounts of which whoever is signed in has said that they were not his. A slip must not hide them for good, so it ends
 * like what a guest leaves, which goes with the next sign-in.
 */
const strangers = preference('strangers@guest', listOf(text), [])

const isSignedIn = (userId: string) => session.signedIn && session.userId === userId

/**
 * For a service. An account can vanish, when it is removed from another phone or its server is put back to an earlier
 * day. What it had on this phone is offered to whoever signs in as its user did.
 */
export async function offerOrphans(signal: AbortSignal) {
  await when(() => session.signedIn, { signal })
  const { userId } = session
  await toastRead()
  await offerTo(userId).catch(error => logWarning('无法确认本机内容的归属', error))
  await when(() => !isSignedIn(userId), { signal })
}

export async function offerTo(userId: string) {
  for (const owner of await orphans(userId)) {
    if (!isSignedIn(userId)) return
    const isHis = await askAbout(owner)
    if (!isSignedIn(userId)) return
    if (isHis) await attempt(() => takeOver(owner), '已归到现在的账号')
    else if (isHis === false) void strangers.set([...strangers.get(), accountOf(owner)])
  }
}

/**
 * The accounts whose user can't come back as the same, and may be this one. On a friend's phone they may hold secret
 * places, so they wait for somebody who signs in as their user did.
 */
async function orphans(userId: string): Promise<string[]> {
  const login = loginOf(userId)
  const others = (await ownersHere()).filter(owner => {
    if (isGuestsOwn(owner)) return false
    const account = accountOf(owner)
    const isSettled = owner === recordOwner() || [...strangers.get(), ...goneAccounts()].includes(account)
    return !isSettled && (loginOf(account) ?? login) === login
  })
  if (others.length === 0) return []
  const gone = await fetchGoneAccounts(others.map(accountOf))
  return others.filter(owner => gone.includes(accountOf(owner)))
}

/** Nothing when there is nothing to ask about, or when the user turns away: then he is asked at the next start. */
async function askAbout(owner: string): Promise<boolean | undefined> {
  const [counts, { unpublished: catches }] = await Promise.all([
    countThingsOf(owner),
    countUnsentCatches(owner),
  ])
  const things = thingsText({ ...counts, catches })
  if (!things) return undefined
  // In a family that shares a phone, several accounts may have vanished together.
  const login = loginOf(accountOf(owner))
  const former = `以前账号${login ? `（${login}）` : ''}`
  return askYesOrNo({
    title: '这些标记是您的吗？',
    content: `这部手机上还有${former}的${things}。如果是您的，就归到现在登录的账号。`,
    confirm: '是我的',
    cancel: '不是我的',
  })
}
