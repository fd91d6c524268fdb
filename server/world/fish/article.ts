/** What a species' page tells. What is not known for certain is left out. */
export interface Article {
  order: string
  family: string
  /** What anglers, markets and dialects call it, the most usual first. */
  localNames: string
  /** Centimetres and kilograms of the largest that was measured. */
  longest?: number
  heaviest?: number
  /** By what it is known. */
  looks: string
  traits: readonly string[]
  water: '淡水' | '海水' | '咸淡水'
  layer: string
  habitat: string
  range: string
  food: string
  breeding?: string
  growth?: string
  lifespan?: string
  similar?: string
  /** Kinds of water where anglers find it. */
  venues?: readonly string[]
  baits?: readonly string[]
  /** How a lure is led. */
  leading?: string
  /** Its spines hurt whoever takes the hook out by hand, venomous ones for hours. */
  isSpiny?: true
  /** Where it doesn't belong, it must not be let go either. */
  isAlien?: true
}
