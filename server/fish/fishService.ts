import { listOf, number, record, text } from '../../src/base/readers'
import { stingWarning } from '../../src/shared/fishWarnings'
import { serverCode } from '../../src/shared/serverCode'
import { refuse } from '../answers'
import { fishSpecies } from '../world/fish/fish'
import { stings, warningOf } from './dangerousFish'

export interface RecognisedFish {
  fishId: string
  /** How sure it is, 0..1. */
  score: number
}

/** Below it, a match says nothing. */
export const leastScore = 0.1
/** Milliseconds: the phone waits meanwhile. */
const patience = 20_000

const readMatch = record({ scientificName: text, score: number })

/**
 * What the outside service of the settings says about a photo; nothing when none is set. A fish that may be dangerous to
 * take home is refused with a warning, however likely another one is.
 */
export async function askFishService(jpeg: Buffer): Promise<RecognisedFish[] | undefined> {
  const { FISH_SERVICE: address, FISH_SERVICE_KEY: key } = process.env
  if (!address) return undefined
  const matches = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'image/jpeg', ...(key && { authorization: `Bearer ${key}` }) },
    body: new Uint8Array(jpeg),
    signal: AbortSignal.timeout(patience),
  })
    .then(async answer => {
      if (!answer.ok) throw new Error(`it answers with status ${answer.status}`)
      return listOf(readMatch)(await answer.json()) ?? []
    })
    .catch(error => {
      console.error('The fish service failed:', error.message)
      refuse('识鱼服务暂时不可用，请稍后重试')
    })
  const likely = matches.filter(({ score }) => score >= leastScore).sort((a, b) => b.score - a.score)
  const known = likely.map(({ scientificName, score }) => ({
    species: speciesCalled(scientificName),
    scientificName,
    score,
  }))
  for (const { species, scientificName } of known) {
    const warning = species ? undefined : warningOf(scientificName)
    if (warning) refuse(warning, serverCode.dangerousFish)
  }
  const [best] = known
  // Who is asked for another photo takes the fish into his hands again.
  if (best && !best.species && stings(best.scientificName))
    refuse(`照片上的鱼${stingWarning}`, serverCode.dangerousFish)
  // Without the likeliest, the next would pass for what the photo shows.
  if (!best?.species) return []
  return known.flatMap(({ species, score }) => (species ? { fishId: species.id, score } : []))
}

function speciesCalled(scientificName: string) {
  const name = scientificName.trim().toLowerCase()
  return fishSpecies.find(each => each.scientificName.toLowerCase() === name)
}
