import { beforeEach, expect, test, vi } from 'vitest'
import { listenToFrame } from './frameMessages'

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
  const stop = listenToFrame(
    () => page as unknown as Window,
    () => heard.push('closed'),
  )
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

  stop()
  await send(question, own)
  expect(heard).toEqual(['closed'])
})
