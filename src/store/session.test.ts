/*
 * Takes the one shared session through signing in, merging a profile, signing out and starting
 * again, with preferences and secrets held in memory. Each test begins with both stores empty, and
 * `start` plays a restart by reading back what the test has left in them.
 */
import { reaction } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { openPreferences } from './preferences'
import { keepSecretsIn, memorySecrets } from './secrets'
import { session } from './session'
import { memoryStorage } from './storage'

let preferences = memoryStorage()
let secrets = memorySecrets()

async function start() {
  // The new storage is a copy, so what the session writes after `start` no longer shows in
  // `preferences`.
  await openPreferences(memoryStorage(Object.fromEntries(preferences.texts)))
  await session.restore()
}

beforeEach(async () => {
  preferences = memoryStorage()
  secrets = memorySecrets()
  // Must come before `restore`, which reads the token from these secrets and so clears the one
  // left by the test before.
  keepSecretsIn(secrets)
  await openPreferences(preferences)
  await session.restore()
})

const login = { token: 't1', isReg: '1', id: 123, nickName: '老林', avatarUrl: '' }

test('a login is told once, outlasts a restart, and leaves no token among the preferences', async () => {
  const told = vi.fn()
  // With no token, `signedIn` looks no further, so the preferences written first do not run this;
  // the token, set last, does.
  const stop = reaction(() => [session.signedIn, session.user?.nickName], told)
  await session.saveLoginResult(login)
  stop()
  expect(told).toHaveBeenCalledTimes(1)
  expect([...preferences.texts.values()].join()).not.toContain('t1')
  await start()
  expect([session.signedIn, session.userId, session.user?.nickName]).toEqual([true, '123', '老林'])
  await session.logout()
  expect([session.signedIn, session.user, session.userId]).toEqual([false, undefined, 'guest_local'])
})

test('an answer without a token, or one that the phone cannot keep, leaves nobody signed in', async () => {
  await expect(session.saveLoginResult({ ...login, token: '' })).rejects.toThrow('登录失败')
  expect(preferences.texts.size + secrets.kept.size).toBe(0)
  // The preferences still take this login, so `logout` has to undo them before the error comes.
  keepSecretsIn({ ...secrets, setItem: () => Promise.reject(new Error('locked')) })
  await expect(session.saveLoginResult(login)).rejects.toThrow('保存用户信息失败')
  await start()
  expect(session.signedIn).toBe(false)
})

test('a profile that arrives late changes nothing for the next user', async () => {
  await session.saveLoginResult(login)
  const former = session.userId
  await session.logout()
  await session.mergeUserInfo(former, { nickName: '老林' })
  expect(session.userId).toBe('guest_local')
  await session.saveLoginResult({ ...login, token: 't2', id: 124, nickName: '阿海' })
  await session.mergeUserInfo(former, { nickName: '老林' })
  // The id and token are dropped and nulls are skipped, so of these four only the city is stored.
  await session.mergeUserInfo('124', { id: null, nickName: null, city: '厦门市', token: 't3' })
  expect(session.user).toMatchObject({ id: '124', nickName: '阿海', city: '厦门市' })
  expect(preferences.texts.get('user_info')).not.toContain('t3')
})

test('foreign values in the stored keys stop no start', async () => {
  preferences = memoryStorage({ user_info: '[1]', is_logged_in: '{"a":', is_reg: 'x' })
  await openPreferences(preferences)
  await session.restore()
  expect([session.signedIn, session.userId]).toEqual([false, 'guest_local'])
  await session.saveLoginResult(login)
  expect(session.signedIn).toBe(true)
})
