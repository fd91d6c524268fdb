/*
 * Plays random histories against a test server and keeps a small model beside it. Each seed drives
 * the dice that choose between changing a right, backing up and putting a backup back. The model
 * remembers at which step a right was last taken, and what was held at each backup. After a
 * restore the server has to hold what the backup held, less what was taken since. A failure prints
 * its seed and story, so the same history can be played again.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { dayMs } from '../src/base/chinaTime'
import { putBack } from './commands/putBack'
import { startTestServer } from './server.testing'
import { Dice } from './world/dice'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

const rights = ['admin', 'staff', 'voice'] as const

/** An operator gives and takes rights, backs up, and puts back one backup after the other. Now and then his clock is ahead. */
async function play(seed: number) {
  const dice = new Dice(seed)
  const story: string[] = []
  // Keyed like "staff 2". Giving a right deletes its entry, so only a taking that still stands
  // counts, and a restore leaves the map as it is.
  const lastTaken = new Map<string, number>()
  const backups: { file: string; step: number; held: string[] }[] = []
  let place = join(folder, `${seed}`)
  const start = () => startTestServer({ dataFolder: place, sampleWorld: false })
  let server = await start()
  const people = [1, 2].map(i => server.users.arrive('phone', `1390000000${i}`).user.id)

  // A voice counts as held while nobody silences it, so all three rights read the same way: true
  // means it can be taken.
  const has = (right: (typeof rights)[number], id: number) =>
    right === 'admin'
      ? server.database.has('SELECT 1 FROM users WHERE admin AND id = ?', id)
      : right === 'staff'
        ? server.tickets.staff().includes(id)
        : !server.anglers.silencing(id)
  const held = () => rights.flatMap(right => people.filter(id => has(right, id)).map(id => `${right} ${id}`))

  function change(step: number) {
    const [right, id] = [dice.pick(rights), dice.pick(people)]
    const isTaken = has(right, id)
    if (right === 'admin') server.users.makeAdmin(id, !isTaken)
    else if (right === 'staff') server.tickets[isTaken ? 'dismiss' : 'employ'](id)
    else if (isTaken) server.anglers.silence(id, 'banned', id)
    else server.anglers.endSilence(id)
    if (isTaken) lastTaken.set(`${right} ${id}`, step)
    else lastTaken.delete(`${right} ${id}`)
    // The day goes onto all words about this right, for both people. Later words must still win,
    // though the clock is then behind them.
    const isAhead = dice.happens(0.4)
    if (isAhead)
      server.database.run('UPDATE last_words SET said_at = said_at + ? WHERE right = ?', dayMs, right)
    story.push(`${isTaken ? 'takes' : 'gives'} ${right} ${id}${isAhead ? ' with a clock that is ahead' : ''}`)
  }

  function backUp(step: number) {
    const file = `${place} ${step}.db`
    server.database.backUp(file)
    backups.push({ file, step, held: held() })
    story.push(`backs up ${step}`)
  }

  async function restore() {
    const backup = dice.pick(backups)
    await server.close()
    // This process still holds the files that it has closed.
    cpSync(place, `${place}+`, { recursive: true })
    place += '+'
    putBack(backup.file, place)
    server = await start()
    story.push(`puts ${backup.step} back`)
    // With a backup of step 5, a right taken at step 7 drops out, as 7 <= 5 fails. One without an
    // entry counts as 0 and stays.
    const left = backup.held.filter(each => (lastTaken.get(each) ?? 0) <= backup.step)
    expect(held(), `SEED=${seed}\n${story.join('\n')}`).toEqual(left)
  }

  for (let step = 1; step <= 30; step++) {
    // Words are told apart by the millisecond.
    await new Promise(resolve => setTimeout(resolve, 2))
    if (dice.happens(0.6)) change(step)
    else if (backups.length === 0 || dice.happens(0.5)) backUp(step)
    else await restore()
  }
  await server.close()
}

/** `HISTORIES=1000` plays so many, `SEED=17` that one alone. */
const { HISTORIES = '10', SEED } = process.env
const seeds = SEED ? [Number(SEED)] : Array.from({ length: Number(HISTORIES) }, (_, seed) => seed + 1)

test('whichever backups are put back, nobody has what was taken from him since, and all else is as it was then', {
  timeout: 60_000 + seeds.length * 2000,
}, async () => {
  for (const seed of seeds) await play(seed)
})
