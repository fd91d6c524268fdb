import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import type { ServerParts } from '../server/api'
import { buildApp } from '../server/app'
import type { NewCatch } from '../server/catches/catches'
import { Phones } from './phones'

/** Tiles are drawn once for all tests, and kept for the next run. */
const drawingsFolder = fileURLToPath(new URL('../data/test', import.meta.url))
export const builtApp = fileURLToPath(new URL('../dist', import.meta.url))

/** A real server with a store of its own, and phones that use the built app on it. */
class TestWorld extends Phones {
  private static later = 0

  private constructor(
    address: string,
    private readonly server: ServerParts,
  ) {
    super(address)
  }

  static async start(): Promise<TestWorld> {
    process.env.TZ = 'Asia/Shanghai'
    const server = await buildApp({
      sampleWorld: true,
      appFolder: builtApp,
      drawingsFolder,
      now: () => Date.now() + TestWorld.later,
    })
    const address = await server.app.listen({ port: 0, host: '127.0.0.1' })
    return new TestWorld(address, server)
  }

  /** From now on the server sends a number that has just got a code another one. */
  minuteLater() {
    TestWorld.later += 61_000
  }

  /** From now on the server knows none of the logins that it gave. */
  endLogins() {
    this.minuteLater()
    this.server.database.run('DELETE FROM sessions')
  }

  /** Somebody has caught something. Gives the number of his catch. */
  publishCatch(made: NewCatch): number {
    return this.server.catches.publish(made)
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
export function testWorld(): Pick<
  TestWorld,
  | 'phone'
  | 'keptPhone'
  | 'minuteLater'
  | 'endLogins'
  | 'publishCatch'
  | 'publishedCatches'
  | 'uploadedPictures'
> {
  let world: TestWorld
  beforeAll(async () => {
    world = await TestWorld.start()
  })
  // Who signs in again gets no second code within a minute.
  beforeEach(({ task }) => {
    if (task.result?.retryCount) world.minuteLater()
  })
  afterAll(() => world.close())
  return {
    phone: options => world.phone(options),
    minuteLater: () => world.minuteLater(),
    keptPhone: (folder, options) => world.keptPhone(folder, options),
    endLogins: () => world.endLogins(),
    publishCatch: made => world.publishCatch(made),
    publishedCatches: () => world.publishedCatches(),
    uploadedPictures: () => world.uploadedPictures(),
  }
}
