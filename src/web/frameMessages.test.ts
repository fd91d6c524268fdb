import { beforeEach, expect, test, vi } from 'vitest'
import { askQuestion } from '../common/popups/dialogs'
import { launchExternalUrl } from '../platform/outsideApps'
import { listenToFrame } from './frameMessages'

vi.mock('../common/popups/dialogs', () => ({ askQuestion: vi.fn() }))
vi.mock('../platform/outsideApps', () => ({ launchExternalUrl: vi.fn(async () => true) }))

const own = 'http://localhost:8080'
const question = { velmarBridge: '{"getFatherApp":true,"refreshToken":true}' }

let app: EventTarget
let heard: unknown[]
const page = { postMessage: (answer: unknown, origin: string) => heard.push([answer, origin]) }

beforeEach(() => {
  app = new EventTarget()
  heard = []
  vi.stubGlobal('window', app)
  return () => vi.unstubAllGlobals()
})

async function send(data: unknown, origin: string, source: unknown = page) {
  app.dispatchEvent(Object.assign(new Event('message'), { data, origin, source }))
  await new Promise(resolve => setTimeout(resolve))
}

const answer = (name: string, argument: string) => ({ velmarAnswer: { name, argument } })

test('answers go to the origin that asked, and the login only to our own', async () => {
  const stop = listenToFrame(() => page as unknown as Window, {
    close: () => heard.push('closed'),
    opened: address => heard.push(address),
  })
  await send(question, own)
  expect(heard).toEqual([
    [answer('reciveAPP', 'brannock'), own],
    [answer('reciveToken', ''), own],
  ])

  heard = []
  await send(question, 'https://foreign.example')
  expect(heard).toEqual([[answer('reciveAPP', 'brannock'), 'https://foreign.example']])

  heard = []
  await send({ velmarBridge: 'goBack' }, own, {})
  await send({ velmarBridge: 'goBack' }, 'null')
  await send('goBack', own)
  expect(heard).toEqual([])
  await send({ velmarBridge: 'goBack' }, 'https://foreign.example')
  expect(heard).toEqual(['closed'])

  heard = []
  await send({ velmarPage: `${own}/claim/` }, 'https://foreign.example')
  await send({ velmarPage: `${own}/claim/` }, own)
  expect(heard).toEqual([`${own}/claim/`])

  stop()
  await send(question, own)
  expect(heard).toHaveLength(1)
})

test('however many calls a page wants, the user is asked once, and nothing starts before the answer', async () => {
  const stop = listenToFrame(() => page as unknown as Window, {
    close: () => undefined,
    opened: () => undefined,
  })
  let answer = (_: boolean) => {}
  vi.mocked(askQuestion).mockImplementation(() => new Promise(resolve => (answer = resolve)))
  const call = (number: number) => send({ velmarLink: `tel:+86%20${number}` }, 'https://foreign.example')
  for (let number = 10_000; number < 10_030; number++) await call(number)
  expect(vi.mocked(askQuestion).mock.calls).toEqual([[expect.objectContaining({ content: '+86 10000' })]])
  expect(launchExternalUrl).not.toHaveBeenCalled()
  answer(true)
  await vi.waitFor(() => expect(launchExternalUrl).toHaveBeenCalledExactlyOnceWith('tel:+86%2010000'))
  stop()
})
