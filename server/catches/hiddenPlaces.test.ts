/*
 * Guards against hidden places leaking through any answer about a place or water. Servers start
 * from copies of the same data at the same fixed time, and each is asked the same questions after
 * different preparations. Two unprepared servers show which fields differ by chance, and a secret
 * catch may change no others. A second test publishes an open catch, to prove that the questions
 * would notice one.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { hourMs } from '../../src/base/chinaTime'
import { askEverywhere, startTestServer } from '../server.testing'

const now = Date.parse('2026-07-20T10:20:00+08:00')
const [spotId, waterId, groundId] = [8031, 100083, 9001]
/**
 * Given as the address of the secret catches, so that finding it in an answer proves a leak.
 */
const secret = '谁也不知道的湾子'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

/** A year of catches, from which each server below starts. */
const begun = join(folder, 'begun')
/**
 * Built once, as a year of catches takes a while, and closed before its folder is copied.
 */
const first = await startTestServer({ now: () => now, dataFolder: begun })
await first.fishUntilNow()
await first.close()

let servers = 0

/** What 集美小潮 hears about a reservoir from all addresses of a server of his own. */
async function ask(beforehand: (server: Awaited<ReturnType<typeof startTestServer>>) => void) {
  // A folder of its own for each server, so that what one writes doesn't reach the next.
  const dataFolder = join(folder, String(++servers))
  cpSync(begun, dataFolder, { recursive: true })
  const server = await startTestServer({ now: () => now, dataFolder })
  beforehand(server)
  const wang = server.angler(10003)
  const { position } = server.places.find(spotId)!
  const answers = new Map<string, unknown>()
  for (const id of [spotId, waterId, groundId]) {
    const about = { id, position, fishId: '101', keyword: '坂头', date: '20260720' }
    for (const [address, answer] of await askEverywhere(server, wang, about))
      answers.set(`${address} of ${id}`, answer)
  }
  await server.close()
  return answers
}

/** The names of the fields in which two answers differ. */
function differences(one: unknown, other: unknown, where = ''): string[] {
  // A value that isn't an object on both sides is compared as a whole. So { a: 1, b: { c: 2 } }
  // and { a: 1, b: { c: 3 } } give [' b c'].
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other)
    return one === other ? [] : [where]
  // Takes the keys of both, so that a field or list item that only one side has counts as a
  // difference too.
  const keys = new Set([...Object.keys(one), ...Object.keys(other)])
  return [...keys].flatMap(key =>
    differences(
      (one as Record<string, unknown>)[key],
      (other as Record<string, unknown>)[key],
      `${where} ${key}`,
    ),
  )
}

test('no answer about a place or water changes with a catch whose place is hidden, or that is not shared', async () => {
  const usual = await ask(() => {})
  const again = await ask(() => {})
  const withSecrets = await ask(({ catches, places }) => {
    const { position } = places.find(spotId)!
    const record = {
      userId: 10002,
      speciesId: '101',
      position,
      address: secret,
      fishTime: now - hourMs,
      weight: 2,
    }
    const photos = ['/files/catch-101x1.jpg']
    catches.publish({ ...record, photos, showLocation: false })
    catches.publish({ ...record, photos, isShared: false })
  })
  for (const [question, answer] of withSecrets) {
    // Comes before the exception below, as the address may not appear in answers about catches
    // either.
    expect(JSON.stringify(answer), question).not.toContain(secret)
    // Those speak of species and of catches by themselves: there a hidden one may appear, but not its place.
    if (question.includes('/v1/catch/')) continue
    const random = differences(usual.get(question), again.get(question))
    // The chance differences must contain those of the secret server; they may well be more.
    expect(random, question).toEqual(expect.arrayContaining(differences(usual.get(question), answer)))
  }
})

test('the same questions do change with a catch at an open place', async () => {
  const usual = await ask(() => {})
  const withCatch = await ask(({ catches, places }) => {
    const { position } = places.find(spotId)!
    catches.publish({ userId: 10002, speciesId: '101', position, fishTime: now - hourMs })
  })
  const changed = [...withCatch].filter(
    ([question, answer]) => differences(usual.get(question), answer).length > 0,
  )
  // Without this the test above would also pass if no question ever touched the catches.
  expect(changed.map(([question]) => question)).toContain(`GET /v1/fisherMap/newMapData of ${spotId}`)
})
