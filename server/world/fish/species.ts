/** 台钓 (float), 路亚 (lure), 海钓 (sea); the letters travel in "fishingType". */
export type FishingMethod = 't' | 'l' | 'h'

/** What to do while the water is cool for the species, and while it is warm. */
export type BySeason = readonly [cool: string, warm: string]

export interface Species {
  /** Stored with catches: never changes. */
  id: string
  name: string
  scientificName: string
  /** °C of the water: it stops feeding below the first and above the last, and feeds best between the inner two. */
  warmth: readonly [coldest: number, goodFrom: number, goodTo: number, hottest: number]
  /** How willingly it feeds, 0..1. */
  light: { night: number; twilight: number; day: number }
  /** Waves and a fresh wind bring it closer instead of driving it off. */
  likesWaves?: true
  /** It feeds on in winter, when others rest. */
  bitesUnderIce?: true
  /** A catch to be proud of. */
  isRare?: true
  /** How the law protects it. Nobody may fish for such a species, so only the encyclopedia shows it. */
  protection?: string
  /** A few words for a list, and the weather in which it bites best. */
  note: string
  weather?: string
  float?: FloatAdvice
  lure?: LureAdvice
  sea?: SeaAdvice
}

interface FloatAdvice {
  bait: BySeason
  line: string
  hook: string
  /** What else takes the same bait in the same place. */
  alsoCatches: string
  spot: BySeason
}

interface LureAdvice {
  bait: BySeason
  line: string
  rod: string
  spot: BySeason
}

interface SeaAdvice {
  bait: string
  rig: string
  spot: BySeason
}
