import { convertCoordinates, type Wgs84 } from '../src/base/coordinates'
import { text } from '../src/base/readers'
import { openSignKey } from '../src/shared/sealedKey'
import { apiVersionOfPath, type Fields, makeNonce, requestSignature } from '../src/shared/signature'
import type { ServerParts } from './api'
import { buildApp, type ServerOptions } from './app'
import { drawPhoto } from './samples/album/drawPhoto'
import { photoNumbers, speciesOn } from './samples/album/phonePhotos'

interface Answer {
  code: number
  msg: string
  // biome-ignore lint/suspicious/noExplicitAny: a test states what it expects
  data: any
}

/** A server of the test's own, in memory, with people who send signed requests as the app does. */
export async function startTestServer(options: ServerOptions = {}) {
  const parts = await buildApp({ sampleWorld: true, ...options })
  const guest = new Caller(parts)
  return {
    ...parts,
    guest,
    /** The people of the sample world have fished until now, as they do whenever somebody asks. */
    fishUntilNow: () => guest.get('/v1/catch/fishDictData'),
    /** One of `samples/anglers.ts`, signed in. */
    angler: (id: number) => new Caller(parts, parts.users.startSession(id)),
    close: () => parts.app.close(),
  }
}

/** Where the app can ask something, though not for the end of the account. */
export const apiAddresses = ({ app }: Pick<ServerParts, 'app'>) =>
  [...app.printRoutes({ commonPrefix: false }).matchAll(/\/api(\/\S+) \((\w+)/g)]
    .map(([, path = '', method = '']) => ({ method, path: path.replace(/:\w+/, 'users') }))
    .filter(({ path }) => !path.endsWith('destroyAccount'))

/** A photo of the sample album on which such a fish lies. The server knows it again. */
export const photoOf = (speciesId: string) =>
  drawPhoto(photoNumbers.find(number => speciesOn(number) === speciesId)!, 0)

interface Subject {
  /** Of a spot, a water or a fishing ground. */
  id: number
  position: Wgs84
  fishId: string
  fishingType?: 't' | 'l' | 'h'
  keyword: string
  /** yyyyMMdd */
  date: string
}

/** What this caller hears from each address when he asks about a place and a species, by whatever name it takes them. */
export async function askEverywhere(
  server: Pick<ServerParts, 'app'>,
  caller: Caller,
  { id, position, fishingType = 't', ...subject }: Subject,
): Promise<Map<string, Answer>> {
  const { lat, lng } = convertCoordinates(position, 'gcj02')
  const [south, north, west, east] = [lat - 0.05, lat + 0.05, lng - 0.05, lng + 0.05]
  const asked = {
    id,
    ids: id,
    waterId: id,
    waterSpotId: id,
    spotBusinessId: id,
    lat,
    lon: lng,
    zoom: 13,
    limit: 50,
    type: '1,8,9,12',
    currentPage: 1,
    minLat: south,
    maxLat: north,
    minLon: west,
    maxLon: east,
    minLng: west,
    maxLng: east,
    fishingType,
    ...subject,
  }
  const answers = new Map<string, Answer>()
  for (const { method, path } of apiAddresses(server))
    answers.set(
      `${method} ${path}`,
      await (method === 'GET' ? caller.get(path, asked) : caller.post(path, asked)),
    )
  return answers
}

export class Caller {
  constructor(
    private readonly server: ServerParts,
    readonly token = '',
    private readonly clientId = 'test-client-0123456789abcdef0123',
    private readonly remoteAddress?: string,
  ) {}

  get(path: string, params: Record<string, string | number | boolean> = {}): Promise<Answer> {
    const query = Object.fromEntries(Object.entries(params).map(([key, value]) => [key, String(value)]))
    return this.send('GET', path, query)
  }

  post(path: string, params: unknown = {}): Promise<Answer> {
    return this.send('POST', path, {}, JSON.stringify(params))
  }

  /** Puts a photo where catches have theirs, and gives its address. */
  async upload(jpeg: Uint8Array, about: object = {}): Promise<string> {
    const { data } = await this.post('/v1/catch/generateSignedUrl', { path: 'fish-catch', ...about })
    const headers = { 'content-type': 'image/jpeg' }
    await this.server.app.inject({ method: 'PUT', url: data.uploadUrl, payload: Buffer.from(jpeg), headers })
    return data.imageUrl
  }

  private async send(method: 'GET' | 'POST', path: string, query: Record<string, string>, body?: string) {
    const url = `/api${path}`
    const headers = {
      ...(await this.sign(method, url, query, body ?? '')),
      'x-token': this.token,
      ...(body !== undefined && { 'content-type': 'application/json' }),
    }
    const { remoteAddress } = this
    const request = { method, url, query, payload: body, headers, remoteAddress }
    return (await this.server.app.inject(request)).json<Answer>()
  }

  private async sign(method: string, path: string, fields: Fields, body: string) {
    const now = this.server.now()
    const signed = {
      method,
      path,
      fields,
      body,
      timestamp: String(Math.floor(now / 1000)),
      nonce: makeNonce(now),
    }
    return {
      'x-cid': this.clientId,
      'x-timestamp': signed.timestamp,
      'x-nonce': signed.nonce,
      'x-sign': requestSignature(signed, await this.signKey(apiVersionOfPath(path))),
    }
  }

  private async signKey(version: string): Promise<string> {
    const url = `/api/${version}/security/signKey`
    const answer = await this.server.app.inject({ url, headers: { 'x-cid': this.clientId } })
    return openSignKey(text(answer.json().data) ?? '', this.clientId)
  }
}
