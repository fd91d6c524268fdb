/*
 * Checks that no row of a removed user stays, even when the account goes in the middle of a
 * request. A list of writing calls is first sent by a user who stays, which proves that they do
 * write, and then once more each by a newcomer whom a hook removes on the way. The tables are
 * searched for owners who no longer exist, and at last the reading addresses are asked whether
 * they still answer. The server and its database are shared by all steps, so their order matters.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, expect, test } from 'vitest'
import { convertCoordinates } from '../../src/base/coordinates'
import { askEverywhere, Caller, startTestServer } from '../server.testing'

const server = await startTestServer()
afterAll(() => server.close())

const { database, users, places, catches } = server
const [spotId, waterId] = [8031, 100083]
const spot = places.find(spotId)!
const photo = new Uint8Array(createCanvas(3, 2).toBuffer('image/jpeg'))

/** Whose account goes as soon as the server has looked at his login, and before it does what he asks. */
let leaving: number | undefined
// Works once for each time `leaving` is set. Requests for the signKey pass by, or the account
// would be gone before the call under test is reached.
server.app.addHook('preHandler', async ({ url }) => {
  if (leaving === undefined || url.endsWith('signKey')) return
  users.remove(leaving)
  leaving = undefined
})

/**
 * Counting up gives each newcomer a phone of his own, 13900000001 and then 13900000002; with a
 * repeated one `arrive` would lead back to an earlier account.
 */
let members = 0
function join() {
  const { id } = users.arrive('phone', `139${String(++members).padStart(8, '0')}`).user
  return { id, caller: new Caller(server, users.startSession(id)) }
}

/**
 * The catch, comment and review that the calls refer to belong to user 10002, who stays, so they
 * are still there after a newcomer is removed.
 */
async function callsThatWrite(): Promise<Record<string, object>> {
  const li = server.angler(10002)
  const picture = await li.upload(photo)
  const { lat, lng: lon } = convertCoordinates(spot.position, 'gcj02')
  const catchId = catches.publish({
    userId: 10002,
    speciesId: '101',
    position: spot.position,
    fishTime: server.now(),
  })
  const commentId = server.comments.add({ catchId, userId: 10002, content: '好鱼' })
  const review = { id: spotId, type: spot.kind, rating: 5, content: '水很清，鱼也很多，停车方便' }
  const reviewId = server.reviews.add({ ...review, placeId: spotId, userId: 10002 })
  const marker = { opId: 'a', entityType: 'map_object', localId: 'a', objectPayload: { title: '礁石' } }
  const points = { sessionId: 't', points: [{ seq: 1 }] }
  const track = { opId: 'b', entityType: 'track_point', localId: 'b', pointsPayload: points }
  const caught = { fishId: '101', lat, lon, addressOpen: 1, shareFriends: 1, fishList: [picture] }
  return {
    'POST /v1/catch/save': { ...caught, hashList: ['hash'] },
    'POST /v1/catch/saveChat': { picList: [picture], hashList: ['another'] },
    'GET /v1/catch/delete': { draftId: 'withdrawn' },
    'POST /v1/catch/saveComment': { catchId, content: '不错' },
    'GET /v1/catch/praise': { catchId },
    'GET /v1/catch/praiseComment': { catchId, commentId },
    'GET /v1/plaza/attentionUsers': { id: 10002 },
    'POST /v1/water/saveComment': review,
    'GET /v1/water/setPraiseComment': { id: reviewId },
    'GET /v1/water/setWaterFollowed': { ids: spotId },
    'POST /v1/ticket/saveTicket': { pid: 0, content: '打不开' },
    'POST /v1/report': { note: '停车场已关闭' },
    'POST /v1/fisherMap/saveMap': { name: '海图', tileUrl: 'https://a.example/{z}/{x}/{y}' },
    'POST /v1/map/sync/push': { ops: [marker, track] },
    'POST /v1/users/modifyInfo': { nickName: '海风' },
  }
}

const ask = (caller: Caller, call: string, told: object) => {
  const [method, path] = call.split(' ') as [string, string]
  return method === 'GET' ? caller.get(path, told as Record<string, string>) : caller.post(path, told)
}

/** The tables that hold rows of users, by the ids of those users. */
function ownersOfRows(): [table: string, ids: Set<number>][] {
  // Asks the schema for tables with a `user_id` column, so a table added later is covered without
  // a change here.
  const sql = `SELECT tables.name FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND columns.name = 'user_id'`
  return database.all<{ name: string }>(sql).map(({ name }) => {
    const rows = database.all<{ id?: number }>(`SELECT DISTINCT user_id AS id FROM ${name}`)
    // Rows without a user, null or 0, are left out, as `flatMap` drops the empty list.
    return [name, new Set(rows.flatMap(({ id }) => id || []))]
  })
}

test('whatever an account is just sending when it goes, nothing of it stays, and all pages answer', async () => {
  const calls = await callsThatWrite()
  const staying = join()
  for (const [call, told] of Object.entries(calls))
    expect(await ask(staying.caller, call, told), call).toMatchObject({ code: 100 })
  await staying.caller.upload(photo)
  // Else this test would miss a call: those come by a login, by an admin or with the sample world.
  const others = ['support_staff', 'messages', 'reports']
  const unwritten = ownersOfRows().filter(([, ids]) => !ids.has(staying.id))
  // Both ways round: a new table that no call fills fails here until a call for it is added above,
  // and so does a listed one that gets filled.
  expect(unwritten.map(([table]) => table).sort()).toEqual(others.sort())

  for (const [call, told] of Object.entries(calls)) {
    const { id, caller } = join()
    // A new account for each call, since the one before is gone. The answer does not matter, only
    // what stays in the tables; that the user cannot be found afterwards proves that the hook
    // struck.
    leaving = id
    await ask(caller, call, told)
    expect(users.find(id), call).toBeUndefined()
  }
  const { id, caller } = join()
  // The address is fetched while the account still exists, so that the removal falls into the
  // upload itself.
  const { uploadUrl } = (await caller.post('/v1/catch/generateSignedUrl', { path: 'fish-catch' })).data
  leaving = id
  await server.app.inject({ method: 'PUT', url: uploadUrl, payload: Buffer.from(photo) })
  // Rows of those who stay are fine; what fails is an id that `users.find` no longer knows, and
  // the message names its table.
  for (const [table, ids] of ownersOfRows())
    expect(
      [...ids].filter(each => !users.find(each)),
      table,
    ).toEqual([])

  // Asked once for a place and once for a water, by a user who stays, since pages that join rows
  // to their users are where a missing one would show.
  const about = { position: spot.position, fishId: '101', keyword: '坂头', date: '20260720' }
  for (const subject of [spotId, waterId])
    for (const [address, { msg }] of await askEverywhere(server, server.angler(10003), {
      ...about,
      id: subject,
    }))
      expect(msg, address).not.toContain('服务器开小差了')
})
