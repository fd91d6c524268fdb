import { listOf, number, record, text } from '../../src/base/readers'
import { refuse } from '../answers'
import { fishSpecies } from '../world/fish/fish'

export interface RecognisedFish {
  fishId: string
  /** How sure it is, 0..1. */
  score: number
}

/** Milliseconds: the phone waits meanwhile. */
const patience = 20_000

const readMatch = record({ scientificName: text, score: number })

/** What the outside service of the settings says about a photo; nothing when none is set. */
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
  return matches.flatMap(({ scientificName, score }) => {
    const name = scientificName.toLowerCase()
    const species = fishSpecies.find(each => each.scientificName.toLowerCase() === name)
    return species ? [{ fishId: species.id, score }] : []
  })
}
