/*
 * Starts servers on several data folders and compares the names and numbers that they give. The
 * first one is backed up while it runs and goes on for a while; then come an unrelated new server
 * and two restored copies of the backup. Names, people and markers are collected on the way and
 * counted at the end, so the order of the steps matters.
 */
import { copyFileSync, mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { serverName } from './restoredServer'
import { Caller, startTestServer } from './server.testing'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

/**
 * One clock serves all servers and moves on at each reading, so no two readings are the same.
 */
let time = Date.now()
const start = (name: string, sampleWorld = false) =>
  startTestServer({ dataFolder: join(folder, name), sampleWorld, now: () => ++time })
type Server = Awaited<ReturnType<typeof start>>

const joined = ({ users }: Server, phone: string) => users.arrive('phone', phone).user.id

const marker = (localId: string) => ({
  opId: `op ${localId}`,
  entityType: 'map_object',
  localId,
  objectPayload: { id: localId },
})
const push = async (caller: Caller, localId: string) =>
  (await caller.post('/v1/map/sync/push', { ops: [marker(localId)] })).data.applied[0].remoteId

test('a server that begins anew or was put back has a name of its own, and gives no number twice', async () => {
  const running = await start('running')
  const li = joined(running, '13900000001')
  const phone = new Caller(running, running.users.startSession(li))
  await push(phone, 'a')
  const copy = join(folder, 'copy.db')
  running.database.backUp(copy)
  // This person and marker "b" come after the backup, so the copies know nothing of them and could
  // give their numbers again.
  const people = [joined(running, '13900000002')]
  const markers = [await push(phone, 'b')]
  const { nextCursor } = (await phone.get('/v1/map/sync/pull')).data
  const names = new Set([serverName(running.database)])
  // Two markers were pushed, so the cursor is the server's name with 2 behind it.
  expect(nextCursor).toBe(`${[...names]}.2`)
  await running.close()

  // For one evening it had another data folder.
  const other = await start('other')
  people.push(joined(other, '13900000001'))
  markers.push(await push(new Caller(other, other.users.startSession(people.at(-1)!)), 'a'))
  names.add(serverName(other.database))
  await other.close()

  for (const place of ['first', 'second']) {
    mkdirSync(join(folder, place))
    copyFileSync(copy, join(folder, place, 'ostrelle.db'))
    const restored = await start(place)
    const again = new Caller(restored, phone.token)
    people.push(joined(restored, '13900000003'))
    markers.push(await push(again, 'c'))
    // A cursor from before says nothing here: what it stands for may never have happened.
    const {
      changes,
      server,
      nextCursor: next,
    } = (await again.get('/v1/map/sync/pull', { cursor: nextCursor })).data
    // Marker "a" from the backup and the new "c" both come, although the old cursor already ended
    // in 2.
    expect([changes.length, next]).toEqual([2, `${server}.2`])
    expect((await again.get('/v1/map/sync/pull', { cursor: next })).data.changes).toEqual([])
    await restored.close()
    // A plain restart must keep the name, even when it now asks for the sample world.
    const restarted = await start(place, true)
    expect(serverName(restarted.database)).toBe(server)
    // It had no sample people before.
    expect(restarted.users.find(10001)).toBeUndefined()
    names.add(server)
    await restarted.close()
  }
  expect(names.size).toBe(4)
  // People: li, one after the backup, one elsewhere and one for each copy make 5. Markers: "b",
  // the other server's "a" and two times "c" make 4.
  expect([new Set([li, ...people]).size, new Set(markers).size]).toEqual([5, 4])
})
