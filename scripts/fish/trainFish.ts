/**
 * Teaches the server which fish its world draws, and writes what it has learnt into a file:
 * `npx tsx scripts/fish/trainFish.ts`. Needed whenever a species is added or drawn in another way.
 */
import { writeFileSync } from 'node:fs'
import { clearFish } from '../../server/fish/recognise'
import { drawnFishOn } from '../../server/fish/recognition/drawnFishOn'
import { learntFile, packed } from '../../server/fish/recognition/learnt'
import { drawCatch } from '../../server/samples/catches/drawCatch'
import { learn } from './learn'
import { trainingLooks } from './trainingLooks'

const start = performance.now()
const { ids, samples } = trainingLooks()
const network = learn(samples, ids)
writeFileSync(learntFile, packed(network))
console.log(`Learnt ${ids.length} species in ${((performance.now() - start) / 1000).toFixed(0)} s.`)

/** Photos of each species, as the sample world's anglers take them: it was never taught these grounds and lights. */
const trials = 12

const count = { named: 0, wrong: 0, clear: 0, clearlyWrong: 0 }
for (const id of ids)
  for (let number = 0; number < trials; number++) {
    const found = await drawnFishOn(drawCatch(id, 5000 + number))
    const [best, clear] = [found[0]?.fishId, clearFish(found)]
    if (best) count[best === id ? 'named' : 'wrong']++
    if (clear) count[clear === id ? 'clear' : 'clearlyWrong']++
  }
const share = (part: number) => `${((100 * part) / ids.length / trials).toFixed(1)} %`
console.log(`It names ${share(count.named)} of other photos, and ${share(count.wrong)} wrongly.`)
console.log(
  `Without asking, a catch gets the right name of ${share(count.clear)}, and a wrong one of ${share(count.clearlyWrong)}.`,
)
