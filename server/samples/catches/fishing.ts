import type { FastifyInstance } from 'fastify'
import { dayMs, dayOf, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import { type Database, whyNotWritten } from '../../database'
import type { Stores } from '../../stores'
import { anglers } from '../anglers'
import { outing } from './outings'
import { longestTalk, talkAbout } from './talk'

/** Milliseconds of the past for which catches are made, however long nobody has asked. */
const memory = 365 * dayMs
const pause = 10 * minuteMs

/** Where phones ask about catches, places with what was caught there, or tides, which tell when the main fish bites. */
const asksForCatches =
  /^\/api\/v\d\/(ai|catch|plaza|tides|fisherMap\/newMapData|waterAreas\/queryBox|water\/(detail|spotDetail|waterArea))/

/**
 * The people of the sample world fish and talk on by the calendar: ahead of a question about catches comes in what
 * has happened since the last one, beginning with the year before the first.
 */
export function keepFishing(app: FastifyInstance, database: Database, stores: Stores, clock: () => number) {
  database.tables('sample catches', ['CREATE TABLE fished_until (time INTEGER NOT NULL)'])
  let until = database.get<{ time: number }>('SELECT time FROM fished_until')?.time ?? 0
  app.addHook('onRequest', async ({ url }) => {
    const now = clock()
    if (!asksForCatches.test(url)) return
    if (now < until + pause) return
    const from = Math.max(until, now - memory)
    until = now
    try {
      database.transaction(() => {
        fish(stores, from, now)
        talk(stores, from, now)
        database.run('DELETE FROM fished_until')
        database.run('INSERT INTO fished_until VALUES (?)', now)
      })
    } catch (error) {
      // A full disk keeps nobody from reading what is there.
      if (!whyNotWritten(error)) throw error
    }
  })
}

function fish({ users, places, reports, catches, anglers: others }: Stores, from: number, to: number) {
  const byName = new Map(places.all().map(place => [place.name, place]))
  const plans = new Map(
    reports.page(anglers[0]!.id, 1, 500).map(({ day, placeId, speciesId, fishingStatus }) => {
      const plan = { place: places.find(placeId)!.name, speciesId }
      return [day, { went: fishingStatus !== 0, plan: fishingStatus === 1 ? plan : undefined }]
    }),
  )
  const active = anglers.filter(({ id }) => users.find(id) && others.silenceOf(id) !== 'banned')
  // What was caught yesterday may be published today.
  for (let midnight = midnightOf(dayOf(from)) - dayMs; midnight <= to; midnight += dayMs) {
    const day = dayOf(midnight)
    for (const { id } of active) {
      const report = id === anglers[0]!.id ? plans.get(day) : undefined
      if (report && !report.went) continue
      for (const caught of outing(id, day, byName, report?.plan)) {
        if (caught.createdAt! > from && caught.createdAt! <= to) catches.publish(caught)
      }
    }
  }
}

function talk({ users, catches, comments, anglers: others }: Stores, from: number, to: number) {
  const talking = new Set(
    anglers.filter(({ id }) => users.find(id) && !others.silenceOf(id)).map(({ id }) => id),
  )
  const isNow = (time: number) => time > from && time <= to
  for (const caught of catches.publishedBetween(from - longestTalk, to)) {
    // Not about those of real users, who would wonder.
    if (!caught.photos[0]?.startsWith('/files/catch-')) continue
    const { praises, comments: said } = talkAbout(caught)
    for (const { userId, time } of praises) {
      if (isNow(time) && talking.has(userId)) comments.praiseCatch(caught.id, userId)
    }
    for (const { answer, ...comment } of said) {
      if (!isNow(comment.createdAt) || !talking.has(comment.userId)) continue
      const parentId = comments.add({ ...comment, catchId: caught.id })
      if (answer && answer.createdAt <= to && talking.has(answer.userId))
        comments.add({ ...answer, catchId: caught.id, parentId })
    }
  }
}
