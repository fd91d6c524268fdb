/*
 * Gets the key with which a call is signed: from memory, from the secret store, or from the server
 * through the function given to the constructor. One map, read once and shared by the methods,
 * holds the keys under app, version and client id, and is written back whole after a change. A
 * caller whose key is refused hands it to drop, after which the next get asks for a new one.
 */
import { anyRecord, jsonText, text } from '../base/readers'
import { serverCode } from '../shared/serverCode'
import { readSecret, writeSecret } from '../store/secrets'
import { appUid } from './commonHeaders'
import { ApiException, type ApiResult, failure, networkFailure } from './errors'
import { signClientId } from './signClientId'

/**
 * The client id travels with its key, because a delivered key is opened with that id and a signed
 * request names it.
 */
export interface SignKey {
  version: string
  clientId: string
  key: string
}

/** Only a new key needs it, so a start does without. */
export const loadKeyOpener = () => import('../shared/sealedKey')

/** The signing keys, one for each API version and client id; kept until the server refuses one. */
export class SignKeys {
  /**
   * The promise is kept rather than the map, so calls that come during the first read share it and
   * change the same map.
   */
  private kept?: Promise<Map<string, string>>
  /**
   * Requests under way by name; calls that need the same missing key wait for one answer.
   */
  private readonly pending = new Map<string, Promise<string>>()

  /** The client hands over its way to ask, since it builds on the keys itself. */
  constructor(private readonly ask: (version: string, clientId: string) => Promise<ApiResult>) {}

  async get(version: string): Promise<SignKey> {
    const clientId = await signClientId()
    const name = nameOf({ version, clientId })
    const known = (await this.load()).get(name)
    return { version, clientId, key: known ?? (await this.fetchOnce(name, version, clientId)) }
  }

  /**
   * Takes the key that was refused, not just its version. If two calls fail with key A and the
   * first has already brought B, the second finds B here and leaves it.
   */
  async drop(refused: SignKey) {
    const keys = await this.load()
    // Another call may have brought a new one meanwhile.
    if (keys.get(nameOf(refused)) !== refused.key) return
    keys.delete(nameOf(refused))
    await store(keys)
  }

  private fetchOnce(name: string, version: string, clientId: string): Promise<string> {
    const pending = this.pending.get(name)
    if (pending) return pending
    // Removed after a failure as well, so that a later call asks anew instead of getting the old
    // error.
    const fetching = this.fetch(name, version, clientId).finally(() => this.pending.delete(name))
    this.pending.set(name, fetching)
    return fetching
  }

  private async fetch(name: string, version: string, clientId: string): Promise<string> {
    const key = await openDelivered(await this.ask(version, clientId), clientId)
    const keys = await this.load()
    keys.set(name, key)
    await store(keys)
    return key
  }

  private load(): Promise<Map<string, string>> {
    this.kept ??= readSecret('access_verify_key_cache').then(readKeys)
    return this.kept
  }
}

/**
 * A different client id or version gives a different name, so a key made for another id is not
 * picked up.
 */
const nameOf = ({ version, clientId }: Omit<SignKey, 'key'>) => `${appUid}|${version}|${clientId}`

const store = (keys: Map<string, string>) =>
  writeSecret('access_verify_key_cache', JSON.stringify(Object.fromEntries(keys)))

/**
 * Text that yields no record gives an empty map, and entries that are empty or no text are left
 * out; their keys are then fetched again.
 */
function readKeys(stored: string): Map<string, string> {
  const entries = Object.entries(jsonText(anyRecord)(stored) ?? {})
  return new Map(entries.flatMap(([name, key]) => (typeof key === 'string' && key ? [[name, key]] : [])))
}

async function openDelivered({ code, msg, data }: ApiResult, clientId: string): Promise<string> {
  if (code !== serverCode.success || data === undefined || data === null)
    throw new ApiException(msg ?? '获取签名密钥失败', code)
  // The data may be the key itself or a record that has it under one of three names, tried in this
  // order.
  const fields = anyRecord(data) ?? { key: typeof data === 'string' ? data : undefined }
  const delivered = text(fields.key) ?? text(fields.signKey) ?? text(fields.accessVerifyKey)
  if (!delivered) throw new ApiException('签名密钥格式错误', failure.incomplete)
  // Failing to load the opener counts as a network failure, unlike a key that cannot be opened,
  // which is reported as incomplete.
  const { openSignKey } = await loadKeyOpener().catch(() => {
    throw networkFailure()
  })
  try {
    return openSignKey(delivered, clientId)
  } catch (error) {
    throw new ApiException(error instanceof Error ? error.message : String(error), failure.incomplete)
  }
}
