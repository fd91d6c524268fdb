/*
 * Checks that protected species stay out of what the server tells anglers. Both tests share one
 * server whose clock stands still. In the first, one angler publishes a catch of each such species
 * and another one's answers are searched for its traces; the second looks at the fish offered to
 * the publisher himself.
 */
import { afterAll, expect, test } from 'vitest'
import { hourMs } from '../../src/base/chinaTime'
import { askEverywhere, startTestServer } from '../server.testing'
import { protectedSpecies } from '../world/fish/fish'

const now = Date.parse('2026-07-20T10:20:00+08:00')
const server = await startTestServer({ now: () => now })
afterAll(() => server.close())
const [li, wang] = [10002, 10003]
const spotId = 8031
const secret = '谁也不知道的湾子'

/** Of a species that somebody looks up: how it lives, and that it must be let go. */
const encyclopedia = /fishDictData|getFishDetail/

test('whoever asks for a protected species anywhere hears of no place, no catch, no bait and no good hour', async () => {
  const { position } = server.places.find(spotId)!
  // Shared and with its place shown, so that the angler's own settings can't be what hides it.
  const open = { position, address: secret, isShared: true, showLocation: true }
  const ids = protectedSpecies.map(({ id: speciesId }) => {
    const photos = [`/files/catch-${speciesId}x1.jpg`]
    return server.catches.publish({ userId: li, speciesId, fishTime: now - hourMs, photos, ...open })
  })
  // With no protected species the loop below would check nothing and still pass.
  expect(ids.length).toBeGreaterThan(0)
  const subject = { id: spotId, position, date: '20260720' }
  for (const [i, { id: fishId, name }] of protectedSpecies.entries()) {
    // Takes turns: the first species is asked with t, the second with l, the third with h, the
    // fourth with t again.
    const fishingType = (['t', 'l', 'h'] as const)[i % 3]
    const answers = await askEverywhere(server, server.angler(wang), {
      ...subject,
      fishId,
      fishingType,
      keyword: secret,
    })
    for (const [address, answer] of answers) {
      // As one text, an answer can be searched at any depth, whatever its fields are called.
      const said = JSON.stringify(answer)
      expect(said, address).not.toContain(secret)
      expect(said, address).not.toContain(`catch-${fishId}`)
      if (!encyclopedia.test(address)) expect(said, `${name}: ${address}`).not.toContain(name)
    }
    expect(answers.get('POST /v1/map/indexData')?.code).toBe(500)
    expect(answers.get('GET /v1/catch/getFishDetail')?.data).toMatchObject({
      fishCatchNum: 0,
      fishingRelated: { releaseSuggestions: expect.stringContaining('禁止捕捞') },
    })
  }
})

test('nor are they offered to the one who caught them', async () => {
  const { historyLog } = (await server.angler(li).get('/v1/catch/historyFishLog')).data
  const offered = historyLog.map(({ fishId }: { fishId: string }) => fishId)
  expect(offered.length).toBeGreaterThan(0)
  for (const { id } of protectedSpecies) expect(offered).not.toContain(id)
})
