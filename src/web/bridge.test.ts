import { expect, test } from 'vitest'
import { gcj02 } from '../base/coordinates'
import { type PageKnowledge, serveMessage } from './bridge'

const knowledge: PageKnowledge = {
  systemInfo: () => ({ windowWidth: 375 }),
  location: async () => ({ gcj02: gcj02(24.45, 118.08), speed: 1.5 }),
  stored: key => ({ app_config: '{"language":"zh"}', nickname: '老王' })[key],
  token: () => 'secret',
}

/** What the page gets to hear, in order; "closed" when it is closed. */
async function serve(message: unknown, { own = true, known = knowledge } = {}) {
  const heard: unknown[] = []
  const sender = {
    own,
    call: (name: string, argument: string) => heard.push([name, argument]),
    close: () => heard.push('closed'),
  }
  await serveMessage(typeof message === 'string' ? message : JSON.stringify(message), sender, known)
  return heard
}

test.each([
  'goBack',
  ' close ',
  { action: 'close' },
  { goBack: 1, getSystemInfo: true },
  { close: true, refreshToken: true },
  { action: 'uniPostMessage', data: { goBack: true } },
])('%j closes the page and does no more', async message => {
  expect(await serve(message)).toEqual(['closed'])
})

test.each(['', 'hello', '[1]', '12', { action: 'uniPostMessage', data: 'goBack' }, { close: 1 }])(
  '%j is ignored',
  async message => {
    expect(await serve(message)).toEqual([])
  },
)

const everything = {
  refreshToken: true,
  getStorageKey: ' app_config ',
  getLocation: true,
  getFatherApp: true,
  getSystemInfo: true,
}

test('one of our pages gets all that it asks for, in a fixed order', async () => {
  const position = { latitude: 24.45, longitude: 118.08, accuracy: 50, speed: 1.5, altitude: null }
  expect(await serve({ action: 'other', ...everything })).toEqual([
    ['reciveSystemInfo', '{"windowWidth":375}'],
    ['reciveAPP', 'brannock'],
    ['reciveLnglat', JSON.stringify({ ...position, type: 'gcj02', mapKey: 'true' })],
    ['reciveStorage', '{"key":"app_config","data":{"language":"zh"}}'],
    ['reciveToken', 'secret'],
  ])
})

test('a foreign page learns nothing about the user', async () => {
  const heard = await serve(everything, { own: false })
  expect(heard.map(answer => (answer as string[])[0])).toEqual(['reciveSystemInfo', 'reciveAPP'])
})

test('stored values come as they are, and a missing one as null', async () => {
  const stored = async (getStorageKey: string, known = knowledge) => {
    const [answer] = (await serve({ getStorageKey }, { known })) as [string, string][]
    return JSON.parse(answer![1]).data
  }
  expect(await stored('nickname')).toBe('老王')
  expect(await stored('unknown')).toBeNull()
  expect(await stored('token')).toBe('secret')
  expect(await stored('token', { ...knowledge, token: () => '' })).toBeNull()
})

test('without a position the page waits', async () => {
  const lost = { ...knowledge, location: async () => undefined }
  expect(await serve({ getLocation: '' }, { known: lost })).toEqual([])
  const [answer] = (await serve({ getLocation: '' })) as [string, string][]
  expect(JSON.parse(answer![1]).mapKey).toBe('location')
})
