import { vi } from 'vitest'
import type { ServerParts } from '../api'
import { requestTo, startFreshPhone } from '../freshPhone.testing'

/**
 * What becomes of a request that tells something: it never arrives, its answer is lost, it arrives much later, or the
 * user does something while it is on its way.
 */
export interface Trouble {
  /** So many go well before. */
  after: number
  kind: 'question' | 'answer' | 'late' | 'busy'
  act(): Promise<unknown>
}

/** The network of the one phone that is in use. After its first trouble it is gone. */
export class BadNetwork {
  private trouble?: Trouble
  isGone = false
  /** What the user does meanwhile, also when nobody waits for the answer any more. */
  acting?: Promise<unknown>
  /** Requests that are still on their way. */
  late: (() => Promise<unknown>)[] = []

  constructor(server: Pick<ServerParts, 'app'>) {
    vi.stubGlobal('fetch', async (address: string, request: RequestInit = {}) => {
      const { signal } = request
      signal?.throwIfAborted()
      const ask = await requestTo(server, address, request)
      const { kind, act } = this.isGone ? { kind: 'question' } : this.troubleWith(new URL(address).pathname)
      if (kind === 'late') this.late.push(ask)
      if (kind === 'late' || kind === 'question') throw new TypeError('Failed to fetch')
      const answer = await ask()
      if (kind === 'busy') {
        this.acting = act?.()
        await this.acting
      }
      signal?.throwIfAborted()
      if (kind === 'answer') throw new TypeError('Failed to fetch')
      return new Response(answer.rawPayload as BodyInit, { status: answer.statusCode })
    })
  }

  renew(trouble?: Trouble) {
    this.isGone = false
    this.trouble = trouble
  }

  private troubleWith(pathname: string): { kind?: string; act?: Trouble['act'] } {
    if (!this.trouble || !/storage|save|delete|hideAgain|Chat$/.test(pathname)) return {}
    if (this.trouble.after-- !== 0) return {}
    this.isGone = this.trouble.kind !== 'busy'
    return this.trouble
  }
}

/** The app's own drafts and what sends them, for each phone in modules of its own. */
async function loadApp() {
  await startFreshPhone()
  return {
    ...(await import('../../src/catches/api')),
    ...(await import('../../src/catches/drafts/catchDraft')),
    ...(await import('../../src/catches/drafts/catchDrafts')),
    ...(await import('../../src/catches/drafts/changedDraft')),
    ...(await import('../../src/catches/drafts/hiddenLately')),
    ...(await import('../../src/catches/drafts/sendDrafts')),
    ...(await import('../../src/catches/drafts/uploadDraftPhotos')),
    ...(await import('../../src/media/uploads/waitingPhotos')),
    ...(await import('../../src/media/picture')),
    ...(await import('../../src/platform/deployment')),
    ...(await import('../../src/store/session')),
    ...(await import('../../src/store/recordOwner')),
    ...(await import('../../src/store/writeRecords')),
  }
}

export type DraftPhone = Awaited<ReturnType<typeof newDraftPhone>>

export async function newDraftPhone(
  { users }: Pick<ServerParts, 'users'> | { users?: undefined },
  network: BadNetwork,
) {
  const app = await loadApp()
  app.deployment.ownServer = users !== undefined
  const isUnsent = (draft: Parameters<typeof app.isToldOf>[0]) =>
    draft.end
      ? draft.end === 'withdrawn' && app.isToldOf(draft) && !app.isPutOff(draft)
      : app.isWaiting(draft) || (app.isUnsentCard(draft) && draft.why === undefined)
  return {
    ...app,
    async signIn(id: number) {
      await app.session.saveLoginResult({ token: users?.startSession(id) ?? 'token', id })
      app.handRecordsTo(String(id))
      await app.loadDrafts()
    },
    /** Sends what is due, until nothing is left or the network is gone. */
    async exchange(trouble?: Trouble) {
      network.renew(trouble)
      const life = new AbortController()
      const services = [app.uploadDraftPhotos, app.sendDrafts, app.hideAgain].map(run => run(life.signal))
      while (!network.isGone && app.catchDrafts.items.some(isUnsent)) await new Promise(setImmediate)
      life.abort()
      await Promise.allSettled([...services, network.acting])
      network.renew()
    },
  }
}
