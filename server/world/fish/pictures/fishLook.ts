/** Lengths are shares of the body's length from the snout to the root of the tail. */
export interface FishLook {
  /** Greatest height of the body, and where along the body it lies. */
  depth: number
  peak?: number
  /** How much of the height lies below the middle line. */
  belly?: number
  /** 0.35 for a blunt head to 0.9 for a pointed one. */
  snout?: number
  /** Lifts the tip of the snout: a mouth that opens upwards; negative for one at the bottom. */
  mouthUp?: number
  mouthSize?: number
  /** Height of the tail's root. */
  root?: number
  tail: 'forked' | 'sickle' | 'round' | 'straight' | 'thread' | 'shark'
  dorsal: readonly Fin[]
  anal?: Fin
  /** Most have a pair below the breast. */
  pelvic?: false
  eye?: number
  /** Colour of the ring round the pupil. */
  iris?: string
  barbels?: number
  /** Free rays in front of the breast fin. */
  feelers?: number
  back: string
  side: string
  underside: string
  fins: string
  marks?: Marks
}

export interface Fin {
  from: number
  to: number
  height: number
  /** Stiff rays that stand out like a comb. */
  spines?: true
}

/** On the body, in one colour. */
interface Marks {
  colour: string
  kind: 'bars' | 'spots' | 'line' | 'blotches' | 'scales' | 'plates'
  count?: number
  /** How far bars go down from the back, as a share of the body's height there. */
  reach?: number
}
