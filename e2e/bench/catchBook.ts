/*
 * Measures how long the server's catch book takes to answer what the app asks, once with 100
 * catches at a water and once with 10,000. For each amount a fresh test server is filled, asked
 * and closed, and the two sets of times are printed side by side. The questions go straight to the
 * catch book, so no network time is counted.
 */
import { startTestServer } from '../../server/server.testing'
import { hourMs } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { median } from './map'

/** 坂头水库 */
const waterId = 100083
const species = ['101', '102', '103', '104', '105', '201', '202']

/** What a water's page and the map ask of the catch book, with few catches there and with many. */
export async function catchBook() {
  // The second server starts when the first has closed, so neither slows the other.
  const [few, many] = [await answersWith(100), await answersWith(10_000)]
  for (const [question, time] of few) {
    console.log(
      `${question}: ${time.toFixed(2)} ms with 100 catches there, ${many.get(question)!.toFixed(2)} ms with 10,000`,
    )
  }
}

async function answersWith(catches: number): Promise<Map<string, number>> {
  const server = await startTestServer({ sampleWorld: false })
  const anglers = Array.from(
    { length: 50 },
    (_, i) => server.users.arrive('phone', `${13_900_000_000 + i}`).user.id,
  )
  // Spreads the catches by remainders. Number 100, for instance, belongs to the first angler and
  // species 103, was caught 101 hours ago and weighs 0.06. The oldest lies 700 hours back, about
  // 29 days, so all fall within the 30 days that are asked for below.
  const publish = (i: number) =>
    server.catches.publish({
      userId: anglers[i % 50]!,
      speciesId: species[i % 7]!,
      position: wgs84(24.667, 118.034),
      fishTime: server.now() - (1 + (i % 700)) * hourMs,
      createdAt: server.now() - i * 1000,
      fishWeight: (i % 97) / 50,
    })
  // One transaction for all, because committing 10,000 catches one by one would take far longer.
  server.database.transaction(() => {
    for (let i = 0; i < catches; i++) publish(i)
  })
  const there = server.catches.atWater(waterId)
  const questions: Record<string, () => unknown> = {
    'newest catches': () => there.list({ size: 50 }),
    'most praised': () => there.list({ order: 'praised', size: 50 }),
    heaviest: () => there.list({ order: 'heaviest', bigOnly: true, size: 50 }),
    'of one species': () => there.list({ speciesId: '102', size: 50 }),
    'species by day': () => there.perSpecies(30),
    anglers: () => there.anglers(30),
    'points on the map': () => server.catches.recentPoints(),
  }
  const times = Object.entries(questions).map(([name, ask]): [string, number] => [name, timeOf(ask)])
  publish(0)
  // One round, because only the first question after a new catch has to deal with the change.
  times.push(['species by day after a new catch', timeOf(() => there.perSpecies(30), 1)])
  await server.close()
  return new Map(times)
}

/** Milliseconds, as mostly. */
function timeOf(ask: () => unknown, rounds = 21): number {
  // The middle of 21 times is the eleventh, so a slow first run hardly counts. The question must
  // do its work before it returns; a promise would be timed only until it is handed out.
  return median(
    Array.from({ length: rounds }, () => {
      const start = performance.now()
      ask()
      return performance.now() - start
    }),
  )
}
