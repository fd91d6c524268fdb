/**
 * Teaches the server which fish its world draws, and writes what it has learnt into a file:
 * `npx tsx scripts/fish/trainFish.ts`. Needed whenever a species is added or drawn in another way.
 */
import { writeFileSync } from 'node:fs'
import { learntFile, packed } from '../../server/fish/recognition/learnt'
import { learn } from './learn'
import { trainingLooks } from './trainingLooks'

const start = performance.now()
const { ids, samples } = trainingLooks()
const network = learn(samples, ids)
writeFileSync(learntFile, packed(network))
console.log(`Learnt ${ids.length} species in ${((performance.now() - start) / 1000).toFixed(0)} s.`)
