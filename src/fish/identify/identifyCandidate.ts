import { anyRecord, listOf, number, type Reader, text } from '../../base/readers'
import { absoluteImageUrl } from '../../common/imageUrl'

/** A species that the photo may show. */
export interface IdentifyCandidate {
  fishId: string
  /** How sure it is, 0..1. */
  score: number
  name: string
  scientificName: string
  pic: string
  /** Class, order and family. */
  classification: string
}

const firstText = (values: unknown[]) => values.map(text).find(found => found !== undefined) ?? ''

/** Most of what is known stands in a record within the record. */
const readCandidate: Reader<IdentifyCandidate> = value => {
  const item = anyRecord(value)
  if (!item) return undefined
  const image = anyRecord(item.imageBk) ?? anyRecord(item.image) ?? {}
  const fishId = firstText([image.id, item.id, item.fishId])
  if (!fishId) return undefined
  return {
    fishId,
    score: number(item.score) ?? 0,
    name: firstText([image.name, item.fishName, item.name]),
    scientificName: firstText([image.scientificName, image.nameEn, item.scientificName]),
    pic: absoluteImageUrl(firstText([image.pic, item.fishImage, item.pic])),
    classification: [image.classifyGang, image.classifyMu, image.classifyKe]
      .flatMap(name => text(name) ?? [])
      .join(' / '),
  }
}

const readAll = listOf(readCandidate)

/** The likeliest first; an answer without any is none. */
export const readIdentifyCandidates: Reader<IdentifyCandidate[]> = value => {
  const candidates = readAll(value)
  return candidates?.length ? candidates : undefined
}

export const confidenceText = ({ score }: IdentifyCandidate) => `${Math.round(score * 100)}%`
