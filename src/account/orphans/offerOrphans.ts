import { when } from 'mobx'
import { listOf, text } from '../../base/readers'
import { countUnsentCatches } from '../../catches/unpublished'
import { attempt } from '../../common/popups/attempt'
import { askYesOrNo } from '../../common/popups/dialogs'
import { mapObjects } from '../../objects/mapObjectStore'
import { countThings, thingsText } from '../../objects/ownThings'
import { logWarning } from '../../platform/log'
import { OwnPreference } from '../../store/ownPreference'
import { preference } from '../../store/preferences'
import { accountOf, recordOwner } from '../../store/recordOwner'
import { ownersHere } from '../../store/recordRows'
import type { SyncedList, SyncedRecord } from '../../store/SyncedList'
import { session } from '../../store/session'
import { trackSessions } from '../../tracks/trackStore'
import { fetchGoneAccounts } from '../api'
import { takeOver } from './takeOver'

/** Masked, as the server tells it. It outlasts the login, to know the user again who has got another account. */
const phoneOf = (userId: string) => preference(`account_phone@${userId}`, text)

/** Of whom the user has said that he is somebody else. */
const strangers = new OwnPreference('strangers', listOf(text), [])

/**
 * For a service. An account can vanish, when it is removed from another phone or its server is put back to an earlier
 * day, and its number can then be given to somebody else. What it had on this phone is offered to whoever signs in.
 */
export async function offerOrphans(signal: AbortSignal) {
  const isSignedIn = (userId: string) => session.signedIn && session.userId === userId
  await when(() => session.signedIn, { signal })
  const { userId } = session
  await offerTo(userId).catch(error => logWarning('无法确认本机内容的归属', error))
  await when(() => !isSignedIn(userId), { signal })
}

export async function offerTo(userId: string) {
  const phone = session.user?.phone
  if (phone) void phoneOf(userId).set(phone)
  for (const owner of await orphans(phone)) {
    const isHis = await askAbout(owner)
    if (!session.signedIn || session.userId !== userId) return
    if (isHis) await attempt(() => takeOver(owner), '已归到现在的账号')
    else if (isHis === false) void strangers.set([...strangers.get(), accountOf(owner)])
  }
}

/** The accounts whose user can't come back as the same, or may be this one. */
async function orphans(phone?: string): Promise<string[]> {
  const others = (await ownersHere()).filter(
    owner => owner !== recordOwner() && !strangers.get().includes(accountOf(owner)),
  )
  if (others.length === 0) return []
  const gone = await fetchGoneAccounts(others.map(accountOf))
  return others.filter(owner => {
    const account = accountOf(owner)
    return gone.includes(account) || (phone !== undefined && phoneOf(account).get() === phone)
  })
}

/** Nothing when there is nothing to ask about, or when the user turns away: then he is asked at the next start. */
async function askAbout(owner: string): Promise<boolean | undefined> {
  const [objects, tracks, { unpublished: catches }] = await Promise.all([
    thingsOf(mapObjects, owner),
    thingsOf(trackSessions, owner),
    countUnsentCatches(owner),
  ])
  const things = thingsText({ ...countThings(objects, tracks), catches })
  if (!things) return undefined
  // In a family that shares a phone, several accounts may have vanished together.
  const phone = phoneOf(accountOf(owner)).get()
  const former = `以前账号${phone ? `（${phone}）` : ''}`
  return askYesOrNo({
    title: '这些标记是您的吗？',
    content: `这部手机上还有${former}的${things}。如果是您的，就归到现在登录的账号。`,
    confirm: '是我的',
    cancel: '不是我的',
  })
}

async function thingsOf<T extends SyncedRecord>(list: SyncedList<T>, owner: string): Promise<T[]> {
  const own = list.of(owner)
  await own.load()
  return own.known.items.filter(({ deletedAt }) => deletedAt === undefined)
}
