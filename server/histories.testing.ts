const { HISTORIES, SEED } = process.env

/** What people may go through, as the dice have it. */
interface History {
  readonly story: readonly string[]
  play(): Promise<void>
}

/** `HISTORIES=10000` plays so many instead of the usual ones, `SEED=17` that one alone. */
export function randomHistories(usual: number) {
  const count = Number(HISTORIES ?? usual)
  const seeds = SEED ? [Number(SEED)] : Array.from({ length: count }, (_, seed) => seed + 1)
  return {
    timeout: 60_000 + seeds.length * 5000,
    async play(begin: (seed: number) => History) {
      for (const seed of seeds) {
        const history = begin(seed)
        try {
          await history.play()
        } catch (error) {
          console.error(`SEED=${seed} repeats this:\n${history.story.join('\n')}`)
          throw error
        }
      }
    },
  }
}
