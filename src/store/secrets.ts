import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import { logError } from '../platform/log'
import { WriteQueue } from './WriteQueue'

/** The login token, the signing keys and what tells this phone from others, kept apart from the preferences, which web pages may ask for by key. */
type SecretName = 'sync_device_id' | 'user_token' | 'local_sign_cid' | 'access_verify_key_cache'

interface SecretStorage {
  getItem(name: string): Promise<string | null>
  setItem(name: string, secret: string): Promise<void>
  removeItem(name: string): Promise<unknown>
}

let storage: SecretStorage = SecureStorage

export function keepSecretsIn(other: SecretStorage) {
  storage = other
}

/** Empty when there is none, and missing when the phone cannot open it now. */
export async function openSecret(name: SecretName): Promise<string | undefined> {
  try {
    return (await storage.getItem(name)) ?? ''
  } catch (error) {
    logError('读取安全存储失败', error)
    return undefined
  }
}

/** The same for what can be had anew. */
export const readSecret = async (name: SecretName): Promise<string> => (await openSecret(name)) ?? ''

const writes = new WriteQueue('写入安全存储失败')

/** Gives whether the phone has kept it. */
export const writeSecret = (name: SecretName, secret: string) =>
  writes.add(() => storage.setItem(name, secret))

export const removeSecret = (name: SecretName) => writes.add(() => storage.removeItem(name))

export function memorySecrets(): SecretStorage & { kept: Map<string, string> } {
  const kept = new Map<string, string>()
  return {
    kept,
    getItem: async name => kept.get(name) ?? null,
    setItem: async (name, secret) => void kept.set(name, secret),
    removeItem: async name => kept.delete(name),
  }
}
