/*
 * Loads the app's preferences and session twice in one process and checks that what one copy
 * stores reaches the other. Both copies share one storage and one secrets object, and each keeps
 * its own state in memory. News between them arrives later, so the tests wait with `vi.waitFor`
 * before they go on.
 */
import { reaction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { listOf, text } from '../base/readers'

/** Two windows of the app on one phone. */
async function twoWindows() {
  const { memoryStorage } = await import('./storage')
  const { memorySecrets } = await import('./secrets')
  const [storage, secrets] = [memoryStorage(), memorySecrets()]
  const open = async () => {
    // Without this the second import would return the modules of the first window, and both would
    // be one.
    vi.resetModules()
    const { openPreferences, preference } = await import('./preferences')
    const { keepSecretsIn } = await import('./secrets')
    const { session } = await import('./session')
    keepSecretsIn(secrets)
    await openPreferences(storage)
    await session.restore()
    return { secrets, session, words: preference('words', listOf(text), []) }
  }
  return [await open(), await open()] as const
}

test('words searched in two windows are all remembered', async () => {
  const [one, other] = await twoWindows()
  await one.words.set(['鲈鱼'])
  await vi.waitFor(() => expect(other.words.get()).toEqual(['鲈鱼']))
  await other.words.set([...other.words.get(), '黑鲷'])
  await vi.waitFor(() => expect(one.words.get()).toEqual(['鲈鱼', '黑鲷']))
})

test('a login, another one and its end reach every window, and none mixes two users', async () => {
  const [one, other] = await twoWindows()
  const seen: unknown[] = []
  const stop = reaction(
    () => [other.session.token, other.session.user?.nickName],
    state => seen.push(state),
  )
  await one.session.saveLoginResult({ token: 'li', id: 1, nickName: '老林' })
  await vi.waitFor(() => expect(other.session.user?.nickName).toBe('老林'))
  await one.session.saveLoginResult({ token: 'wang', id: 2, nickName: '阿海' })
  await vi.waitFor(() => expect(other.session.user?.nickName).toBe('阿海'))
  await other.session.logout()
  await vi.waitFor(() => expect(one.session.signedIn).toBe(false))
  stop()
  // The reaction runs on each change of token or user, so a mixed pair such as 'wang' with '老林'
  // would show up here. Between the two logins the other window passes through the signed-out
  // state.
  expect(seen).toEqual([
    ['li', '老林'],
    ['', undefined],
    ['wang', '阿海'],
    ['', undefined],
  ])
})

test('a window that opens while somebody else signs in doesn’t go on with the login before', async () => {
  const [one, other] = await twoWindows()
  await one.session.saveLoginResult({ token: 'li', id: 1 })
  let read = (_: string) => {}
  // Both windows hold the same secrets object, so the next read, that of `other`, hangs until
  // `read` is called.
  vi.spyOn(one.secrets, 'getItem').mockReturnValueOnce(new Promise(resolve => (read = resolve)))
  const opened = other.session.restore()
  await one.session.logout()
  await one.session.saveLoginResult({ token: 'wang', id: 2 })
  await vi.waitFor(() => expect(other.session.token).toBe('wang'))
  // The old token arrives last, after the news of 'wang', and must not replace it.
  read('li')
  await opened
  expect(other.session.token).toBe('wang')
})
