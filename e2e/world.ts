import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll } from 'vitest'
import type { ServerParts } from '../server/api'
import { buildApp } from '../server/app'
import type { NewCatch } from '../server/catches/catches'
import { runClubCommand } from '../server/commands/runClubCommand'
import { dayMs, dayOf, midnightOf, minuteMs } from '../src/base/chinaTime'
import { wgs84 } from '../src/base/coordinates'
import { Phones } from './phones'

export const builtApp = fileURLToPath(new URL('../dist', import.meta.url))

/** At midnight what was said of a day goes from the screen, so a world that begins just before is ahead by the rest. */
function untilNextDay() {
  const rest = midnightOf(dayOf(Date.now())) + dayMs - Date.now()
  return rest < 20 * minuteMs ? rest : 0
}

/** A real server with a store of its own, and phones that use the built app on it. */
class TestWorld extends Phones {
  protected override readonly ahead = untilNextDay()
  /** Milliseconds by which the server's clock is ahead. */
  private later = this.ahead
  private server!: ServerParts

  constructor(private readonly appFolder: string) {
    super()
  }

  async start() {
    process.env.TZ = 'Asia/Shanghai'
    this.server = await buildApp({
      sampleWorld: true,
      appFolder: this.appFolder,
      now: () => Date.now() + this.later,
    })
    // By this, too, phones hear how late it is.
    this.server.app.addHook('onRequest', async (_, reply) => {
      reply.header('Date', new Date(Date.now() + this.ahead).toUTCString())
    })
    this.address = await this.server.app.listen({ port: 0, host: '127.0.0.1' })
  }

  /** From now on the server sends a number that has just got a code another one. */
  minuteLater() {
    this.later += 61_000
  }

  /** From now on the server knows none of the logins that it gave. */
  endLogins() {
    this.minuteLater()
    this.server.database.run('DELETE FROM sessions')
  }

  /** As the operator does for somebody whose phone was stolen. */
  signOut(phoneNumber: string) {
    this.minuteLater()
    this.server.users.signOut(this.server.users.withNumber(phoneNumber)!.id)
  }

  /** Somebody has caught something. Gives the number of his catch. */
  publishCatch(made: NewCatch): number {
    return this.server.catches.publish(made)
  }

  /** 空军司令 has just caught the heaviest of his fish, at a place that he keeps to himself. */
  publishSecretCatch() {
    this.publishCatch({
      userId: 10014,
      speciesId: '107',
      fishWeight: 48.6,
      fishTime: Date.now() - minuteMs,
      position: wgs84(31.2, 120.2),
      address: '三号码头',
      isShared: false,
    })
  }

  /** What the operator says by `npm run club -- …`. Gives its answer. */
  club(line: string): string {
    return runClubCommand(this.server.database, this.server, line.split(' '))
  }

  /** The staff answers the newest ticket. */
  answerTicket(content: string) {
    const { database, tickets } = this.server
    const sql = 'SELECT max(id) AS parentId FROM tickets WHERE parent_id IS NULL'
    const { parentId } = database.get<{ parentId: number }>(sql)!
    tickets.add({ parentId, userId: tickets.staff()[0]!, content })
  }

  /** How many catches phones have published. */
  publishedCatches(): number {
    return this.server.database.all('SELECT id FROM catches WHERE draft_id IS NOT NULL').length
  }

  /** How many pictures the image host has got from phones. */
  uploadedPictures(): number {
    return this.server.database.all('SELECT name FROM pictures').length
  }

  override async close() {
    await super.close()
    await this.server.app.close()
  }
}

/** One world for the tests of a file. */
export function testWorld(appFolder = builtApp): TestWorld {
  const world = new TestWorld(appFolder)
  beforeAll(() => world.start())
  afterAll(() => world.close())
  return world
}
