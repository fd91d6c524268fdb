import { randomBytes } from 'node:crypto'

const lifetime = 5 * 60_000

/** What one side hands out and takes back once, within five minutes: upload tokens, captcha passes, codes. */
export class Passes<T> {
  private readonly given = new Map<string, { value: T; until: number }>()

  constructor(private readonly now: () => number) {}

  give(value: T): string {
    for (const [pass, { until }] of this.given) if (until <= this.now()) this.given.delete(pass)
    const pass = randomBytes(24).toString('base64url')
    this.given.set(pass, { value, until: this.now() + lifetime })
    return pass
  }

  /** Nothing for a pass that is used, too old or made up. */
  take(pass = ''): T | undefined {
    const found = this.given.get(pass)
    this.given.delete(pass)
    return found && found.until > this.now() ? found.value : undefined
  }
}
