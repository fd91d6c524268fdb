import { IDBObjectStore } from 'fake-indexeddb'
import { vi } from 'vitest'
import type { ServerParts } from '../api'
import { requestTo, startFreshPhone } from '../freshPhone.testing'

/** The app's own stores and its sync, for each phone in modules of its own. */
async function loadApp() {
  await startFreshPhone()
  return {
    ...(await import('../../src/objects/sync/cloudSync')),
    ...(await import('../../src/objects/sync/syncHandlers')),
    ...(await import('../../src/store/SyncedList')),
    ...(await import('../../src/sync/syncNotes')),
    ...(await import('../../src/objects/countUnsent')),
    ...(await import('../../src/objects/mapObject')),
    ...(await import('../../src/objects/mapObjectStore')),
    ...(await import('../../src/store/folderStore')),
    ...(await import('../../src/objects/sync/photoQueue')),
    ...(await import('../../src/objects/tracks/trackStore')),
    ...(await import('../../src/objects/tracks/trackSession')),
    ...(await import('../../src/store/deviceId')),
    ...(await import('../../src/tracks/sampleTracks')),
    ...(await import('../../src/media/uploads/waitingPhotos')),
    ...(await import('../../src/media/picture')),
    ...(await import('../../src/common/popups/toast')),
    ...(await import('../../src/store/session')),
    ...(await import('../../src/store/recordOwner')),
    ...(await import('../../src/store/writeRecords')),
    ...(await import('../../src/platform/deployment')),
  }
}

/**
 * What goes wrong at some step of an exchange: a question or its answer is lost, a question arrives only when the phone
 * has given it up, or the app is ended, after which it neither sends nor stores anything.
 */
export interface Trouble {
  step: number
  kind: 'question' | 'late' | 'answer' | 'end'
}

/** What is still on its way to the server. */
const late: (() => Promise<unknown>)[] = []

/** Gives how many requests there were. */
export async function deliverLate(): Promise<number> {
  const requests = late.splice(0)
  for (const request of requests) await request()
  return requests.length
}

/** What happens at each request and each write of the one phone that is in use. */
let steps = 0
let trouble: Trouble | undefined
let meanwhile: { step: number; act(): Promise<unknown> } | undefined

const ended = () => trouble?.kind === 'end' && steps > trouble.step

const put = IDBObjectStore.prototype.put
IDBObjectStore.prototype.put = function (...args: Parameters<typeof put>) {
  steps++
  if (ended()) throw new Error('The app has ended')
  return put.apply(this, args)
}

/** Whether phones and server say no more than the maker's documents know. */
let isDocumented = false
export function sayOnlyDocumented(phones: readonly SimulatedPhone[]) {
  isDocumented = true
  for (const { deployment } of phones) deployment.ownServer = false
}

const undocumented = ['server', 'edits', 'knownAtDeletion', 'pointsThere']
const documentedPart = (body: string) =>
  JSON.stringify(JSON.parse(body, (key, value) => (undocumented.includes(key) ? undefined : value)))

/** Lets all phones talk to this server, without a wire between them. */
export function connectTo(server: ServerParts) {
  vi.stubGlobal('fetch', async (address: string, request: RequestInit = {}) => {
    // A browser doesn't begin what is unwanted already, such as what another account would send.
    request.signal?.throwIfAborted()
    steps++
    const lost = trouble && (ended() || steps === trouble.step) ? trouble.kind : undefined
    const ask = await requestTo(server, address, request)
    if (lost === 'late') late.push(ask)
    if (lost && lost !== 'answer') throw new TypeError('Failed to fetch')
    const answer = await ask()
    if (meanwhile && steps >= meanwhile.step) {
      const { act } = meanwhile
      meanwhile = undefined
      await act()
    }
    if (lost) throw new TypeError('Failed to fetch')
    const body = isDocumented ? documentedPart(answer.body) : answer.body
    return new Response(body, { status: answer.statusCode })
  })
}

export type SimulatedPhone = Awaited<ReturnType<typeof newPhone>>

export async function newPhone({ users }: ServerParts) {
  const app = await loadApp()
  const exchange = async (kind: 'backupToCloud' | 'pullFromCloud') => {
    await app.cloudSync[kind]()
    return app.popups.toast?.text
  }
  return {
    ...app,
    async signIn(id: number) {
      await app.session.saveLoginResult({ token: users.startSession(id), id })
      app.handRecordsTo(String(id))
      await Promise.all(app.syncHandlers.map(({ list }) => list.load()))
    },
    backup: () => exchange('backupToCloud'),
    pull: () => exchange('pullFromCloud'),
    /** The same with something that goes wrong or that the user does meanwhile. */
    async disturbed(kind: 'backupToCloud' | 'pullFromCloud', what: Trouble, act?: () => Promise<unknown>) {
      steps = 0
      trouble = act ? undefined : what
      meanwhile = act && { step: what.step, act }
      try {
        return await exchange(kind)
      } finally {
        trouble = undefined
        meanwhile = undefined
      }
    },
  }
}
