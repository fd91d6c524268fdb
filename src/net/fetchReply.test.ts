/*
 * Runs `fetchReply` against a stubbed `fetch`: bodies that are cut off, stall or aren't JSON, a
 * server that never answers, and a slow upload. Waits run on fake timers, which must be real again
 * for the next test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fetchReply } from './fetchReply'

afterEach(() => void vi.useRealTimers())

const reply = (body: BodyInit) => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(body))
  return fetchReply('https://ostrelle.example/', {})
}

test('an answer that stops, or was cut in half, becomes a failure that can be read', async () => {
  await expect(reply('{"code":100,"data":[{"name":"厦')).rejects.toThrow('数据不完整，请重试')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  const stopping = new ReadableStream({
    pull: async controller => {
      await new Promise(done => setTimeout(done, 40_000))
      controller.enqueue(new Uint8Array(1))
    },
  })
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes.
  const late = expect(reply(stopping)).rejects.toThrow('响应超时')
  await vi.advanceTimersByTimeAsync(40_000)
  await late
})

test('a server that says nothing is given up, also where the way to it heeds no signal', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  // This promise never settles and ignores any abort, so the call can't end by waiting for
  // `fetch`.
  vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}))
  const silent = expect(fetchReply('https://ostrelle.example/', {})).rejects.toThrow('连接超时')
  await vi.advanceTimersByTimeAsync(30_000)
  await silent
})

test('what the phone sends may take as long as a weak line needs for it', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    // The answer comes after 45 seconds, later than the 30 by which the silent call above is given
    // up.
    await new Promise(done => setTimeout(done, 45_000))
    return new Response('{}')
  })
  const sent = fetchReply('https://ostrelle.example/', { method: 'POST', body: 'a'.repeat(200_000) })
  await vi.advanceTimersByTimeAsync(45_000)
  await expect(sent).resolves.toMatchObject({ status: 200 })
})

test('a text that is no JSON stays a text', async () => {
  await expect(reply('OK')).resolves.toMatchObject({ status: 200, body: 'OK' })
})

test('ids that scripts would round come as texts, and nothing else does', async () => {
  // Above 2^53 a number can't hold every integer; at this size neighbours are 256 apart, so the
  // last digits would change.
  const id = '1790000000100071001'
  const { body } = await reply(
    `{"id":${id},"ids":[${id}, -${id},${id}],"lat":24.60000000000000142,"area":${id}e2,"time":1790000000000,
      "note":"\\"编号\\",${id},","end":"\\\\","last": ${id}\n}`,
  )
  // Decimals, exponents and the 13-digit time stay numbers. In `note` the id follows an escaped
  // quote but is still inside the text, while `end` closes right after its escaped backslash, so
  // `last` is a real value.
  expect(body).toEqual({
    id,
    ids: [id, `-${id}`, id],
    lat: 24.6,
    area: Number(`${id}e2`),
    time: 1_790_000_000_000,
    note: `"编号",${id},`,
    end: '\\',
    last: id,
  })
})
