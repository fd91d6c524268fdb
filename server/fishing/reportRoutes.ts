import type { FastifyRequest } from 'fastify'
import { refuse, type ServerParts } from '../api'
import type { Database } from '../database'
import { biteSituation, verdict, windowText } from '../world/bite/biteAdvice'
import { dayIndex } from '../world/bite/biteIndex'
import { biteReport } from '../world/bite/biteReport'
import { sampleReports } from '../world/bite/sampleReports'
import { dayMs, dayOf, hourMs, midnightOf } from '../world/chinaTime'
import { type FishingMethod, speciesOfId } from '../world/fish/fish'
import { nearestPlace, placeOfId, places } from '../world/places/places'

/** Who has asked for interpretations in the sample world. */
const sampleUser = 10001
const pageSize = 10

const tables = `
  CREATE TABLE reports (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, place_id INTEGER NOT NULL,
    species_id TEXT NOT NULL, method TEXT NOT NULL, day TEXT NOT NULL, created_at INTEGER NOT NULL,
    fishing_status INTEGER NOT NULL);
  CREATE INDEX reports_of_user ON reports (user_id, created_at);
`

interface ReportRow {
  id: number
  user_id: number
  place_id: number
  species_id: string
  method: FishingMethod
  /** Of China, yyyy-MM-dd. */
  day: string
  created_at: number
  fishing_status: number
}

/** Interpretations of the fishing conditions of one day; each is readable for whoever asked for it. */
export function reportRoutes({ api, database, users, now }: ServerParts) {
  database.tables('reports', [tables, () => seedReports(database, now())])
  users.whenRemoved(userId => database.run('DELETE FROM reports WHERE user_id = ?', userId))

  api.get('/v1/ai/weatherIndexReportPage', { signedIn: true }, ({ params, user }) => {
    const current = params.page()
    const sql = 'SELECT * FROM reports WHERE user_id = ? ORDER BY created_at DESC LIMIT ? OFFSET ?'
    const rows = database.all<ReportRow>(sql, user.id, pageSize, (current - 1) * pageSize)
    const total = database.get<{ n: number }>('SELECT count(*) AS n FROM reports WHERE user_id = ?', user.id)
    return { current, pages: Math.ceil((total?.n ?? 0) / pageSize), records: rows.map(summaryOf) }
  })

  api.get('/v1/ai/getWeatherIndexReport', { signedIn: true }, ({ params, user, request }) => {
    const sql = 'SELECT * FROM reports WHERE id = ? AND user_id = ?'
    const row = database.get<ReportRow>(sql, params.whole('id'), user.id) ?? refuse('报告不存在')
    const situation = situationOf(row)
    return {
      ...subjectOf(row),
      dayIndex: dayIndex(situation.hours),
      fishingAdviceData: biteReport(situation, row.id),
      // Catches aren't kept yet.
      catchRecordList: [],
      urlPrefix: `${addressOf(request)}/report/`,
      usersId: user.id,
    }
  })
}

const addressOf = ({ protocol, host }: FastifyRequest) => `${protocol}://${host}`
const seconds = (ms: number) => Math.floor(ms / 1000)

function subjectOf({ id, place_id, species_id, day }: ReportRow) {
  const place = placeOfId(place_id)!
  return {
    id,
    address: place.name,
    cityName: nearestPlace(place.position).district.city,
    date: seconds(midnightOf(day)),
    fishTypes: speciesOfId(species_id)!.name,
  }
}

const situationOf = ({ place_id, species_id, method, day }: ReportRow) =>
  biteSituation({ place: placeOfId(place_id)!.position, day, species: speciesOfId(species_id)!, method })

function summaryOf(row: ReportRow) {
  const situation = situationOf(row)
  const index = dayIndex(situation.hours)
  return {
    ...subjectOf(row),
    createTime: seconds(row.created_at),
    dayIndex: index,
    fishNum: 0,
    fishingDes: `${verdict(situation)}最佳窗口${windowText(situation.windows[0]!)}，综合评分${index}。`,
    fishingStatus: row.fishing_status,
    fishingType: row.method,
  }
}

function seedReports(database: Database, now: number) {
  for (const { place, speciesId, method, daysAgo, fishingStatus } of sampleReports) {
    const day = midnightOf(dayOf(now)) - daysAgo * dayMs
    const placeId = places.find(each => each.name === place)!.id
    // Asked for on the evening before, never at quite the same time.
    const createdAt = day - (4 - (daysAgo % 3)) * hourMs + daysAgo * 47_000
    const row = [sampleUser, placeId, speciesId, method, dayOf(day), createdAt, fishingStatus]
    database.run('INSERT INTO reports VALUES (NULL, ?, ?, ?, ?, ?, ?, ?)', ...row)
  }
}
