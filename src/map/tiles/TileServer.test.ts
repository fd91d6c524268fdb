/*
 * Plays the server for `TileServer` by hand: the stubbed `fetch` leaves each request open in
 * `asked` until a test answers it or lets it fail, and fake timers move the clock past the limits
 * for silence and the pauses of the searches. The tests then compare `state`, the calls of `found`
 * and what is asked for next. A request has to be made before its entry in `asked` can be used.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { askNetwork } from '../../net/seekNetwork'
import { TileServer } from './TileServer'

vi.mock('../../net/seekNetwork')

const picture = () => new Response('GIF89a')
/** What is being asked for, and its end. */
const asked = new Map<string, { answer: (response: Response) => void; fail: () => void }>()
const found = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  asked.clear()
  found.mockReset()
  // An abort rejects just as a lost connection does. Asking again for the same address replaces
  // its entry, so `asked` counts addresses, not requests.
  vi.stubGlobal('fetch', (address: string, { signal }: RequestInit) => {
    return new Promise<Response>((answer, refuse) => {
      const fail = () => refuse(new TypeError('Failed to fetch'))
      signal?.addEventListener('abort', fail)
      asked.set(address, { answer, fail })
    })
  })
  // Vitest runs a function returned from `beforeEach` as the clean-up after the test.
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

const pause = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
const outcome = (tile: Promise<ArrayBuffer>) =>
  tile.then(
    () => 'came',
    error => error.status,
  )

test('a server counts as silent when nothing at all comes, however long a single tile takes', async () => {
  const server = new TileServer(found)
  const slow = outcome(server.get('/slow'))
  // Something comes every 8 s, below the limit of 10 s, so `/slow` may hang for 40 s without the
  // server counting as silent.
  for (let tile = 0; tile < 5; tile++) {
    const quick = server.get(`/${tile}`)
    await pause(8)
    asked.get(`/${tile}`)!.answer(picture())
    await quick
  }
  expect(server.state).toBe('answers')
  await pause(11)
  expect([server.state, await slow]).toEqual(['silent', 404])

  // The map asks for no more, and for all once something comes.
  expect(await outcome(server.get('/next'))).toBe(404)
  expect(asked.has('/next')).toBe(false)
  // Silence rejected the promise given to the map but did not abort the request, so its late
  // answer can still end the silence.
  asked.get('/slow')!.answer(picture())
  await pause(0)
  expect([server.state, found.mock.calls.length]).toEqual(['answers', 1])
})

test('a slow answer is no silence', async () => {
  const server = new TileServer(found)
  const tile = server.get('/slow')
  const { readable, writable } = new TransformStream()
  const body = writable.getWriter()
  asked.get('/slow')!.answer(new Response(readable))
  // The parts come after 9, 18 and 27 s. Each one resets `heardAt`, though the whole tile takes
  // longer than 10 s.
  for (const part of ['GIF', '89', 'a']) {
    await pause(9)
    void body.write(new TextEncoder().encode(part))
  }
  void body.close()
  expect(new TextDecoder().decode(await tile)).toBe('GIF89a')
  expect(server.state).toBe('answers')
})

test('a phone that has slept does not take that time for silence', async () => {
  const server = new TileServer(found)
  server.get('/slow').catch(() => {})
  await pause(5)
  const { now } = performance
  // The clock jumps by an hour, so the check due at 10 s seems far more than 3 s late and starts
  // the silence afresh. The next check, 10 s later, finds it real.
  vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + 3_600_000)
  await pause(6)
  expect(server.state).toBe('answers')
  await pause(10)
  expect(server.state).toBe('silent')
  vi.restoreAllMocks()
})

test('after a long silence one tile is asked for from time to time, at once when the network is back', async () => {
  const server = new TileServer(found)
  for (const tile of ['/1', '/2']) server.get(tile).catch(() => {})
  // After 10 s the server is silent, and after 30 s both requests are aborted. They share one
  // search, which remembers only the last address.
  await pause(35)
  asked.clear()
  await pause(60)
  expect(asked.size).toBe(1)
  asked.clear()
  server.tryAgain()
  ;[...asked.values()][0]!.answer(picture())
  await pause(0)
  expect([asked.size, server.state]).toEqual([1, 'answers'])
  expect(found).toHaveBeenCalled()
})

test('one lost tile means nothing, two that the server is out of reach, and then the network is asked about', async () => {
  const server = new TileServer(found)
  const lose = async (address: string) => {
    const tile = outcome(server.get(address))
    asked.get(address)!.fail()
    expect(await tile).toBe(404)
    return server.state
  }
  // The silent servers of earlier tests have called this mock too, and its calls add up.
  vi.mocked(askNetwork).mockClear()
  expect(await lose('/1')).toBe('answers')
  expect(askNetwork).not.toHaveBeenCalled()
  expect(await lose('/2')).toBe('unreachable')
  expect(askNetwork).toHaveBeenCalledOnce()
  await pause(3)
  // The search asked for `/2` again, which put a new open request in place of the failed one.
  asked.get('/2')!.answer(picture())
  await pause(0)
  expect([server.state, found.mock.calls.length]).toEqual(['answers', 1])
})

test.each([
  ['a refusal', () => new Response(null, { status: 403 })],
  ['a page that says what is wrong', () => new Response('<h1>KEY INVALID</h1>')],
])('%s is no tile, and is asked for again some minutes later', async (_, refusal) => {
  const server = new TileServer(found)
  // A refusal is still an answer: it sets `lostInRow` back to 0, so even three leave the state
  // alone.
  for (const address of ['/1', '/2', '/3']) {
    const tile = outcome(server.get(address))
    asked.get(address)!.answer(refusal())
    expect(await tile).toBe(404)
  }
  expect(server.state).toBe('answers')
  asked.clear()
  // The pause of 5 minutes runs from the first refusal; later ones only change the address to try.
  await pause(4 * 60)
  expect(asked.size).toBe(0)
  await pause(61)
  expect(asked.size).toBe(1)
  ;[...asked.values()][0]!.answer(picture())
  await pause(0)
  expect(found).toHaveBeenCalledOnce()
})

test('a server that was down is asked for all tiles again as soon as it answers, though it lacks the one tried', async () => {
  const server = new TileServer(found)
  const tile = outcome(server.get('/0/0/0'))
  asked.get('/0/0/0')!.answer(new Response(null, { status: 503 }))
  await tile
  await pause(3)
  asked.get('/0/0/0')!.answer(new Response(null, { status: 503 }))
  await pause(0)
  expect(found).not.toHaveBeenCalled()
  await pause(6)
  // A 503 goes back to the search for lost tiles, which keeps it running. A 404 goes to the one
  // for refused tiles, so the first search ends and calls `found`.
  asked.get('/0/0/0')!.answer(new Response(null, { status: 404 }))
  await pause(0)
  expect(found).toHaveBeenCalledOnce()
})
