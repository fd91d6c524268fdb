/** How much one caller may have of something; missing: as much as he likes. */
export interface Limit {
  /** Calls that are under way, and megabytes that they bring: until they are answered those lie in memory. */
  atOnce?: number
  megabytesAtOnce?: number
  inHour?: number
  inDay?: number
  /** What comes lies on the disk afterwards, mostly for ever. */
  megabytesInDay?: number
}

/**
 * Hundreds of members may share the line of a mobile carrier or a harbour with whoever makes trouble, so it counts only
 * for those whom nobody knows: `guests` is for all behind one line who are not signed in, `user` for each account.
 */
export interface Limits {
  /** For all behind one line, whoever they are: what costs the operator money. */
  line?: Limit
  guests?: Limit
  user?: Limit
}

/**
 * What a caller may ask for. Nobody should meet a limit who uses the app as it is meant: 200 members of a club on a
 * Sunday behind one line, or a first backup of 3000 photos. Phones try again by themselves after most refusals.
 */
export const limits = {
  /** All that isn't named below. Each leaves some bytes in memory for two days, as it may come only once. */
  call: {
    guests: { atOnce: 1000, inHour: 60_000 },
    user: { atOnce: 100, inHour: 20_000, megabytesInDay: 100 },
  },
  /** Markers and tracks. A day's track takes 4 MB, and a first backup may bring those of years. */
  backup: {
    guests: { megabytesAtOnce: 10, megabytesInDay: 30 },
    user: { megabytesAtOnce: 20, megabytesInDay: 1500 },
  },
  /** Guests add some to corrections only. */
  photo: {
    guests: { megabytesAtOnce: 32, inHour: 60, megabytesInDay: 60 },
    user: { megabytesAtOnce: 32, megabytesInDay: 5000 },
  },
  recognition: {
    guests: { megabytesAtOnce: 32, inHour: 600 },
    user: { megabytesAtOnce: 32, inHour: 600 },
  },
  /** Messages with a code: each costs something, and makes somebody's phone ring. */
  code: {
    line: { inHour: 600 },
  },
  /** Corrections of places and species: kept for ever, and each a message to the staff. */
  report: {
    guests: { inHour: 20, megabytesInDay: 0.2 },
    user: { inHour: 120, megabytesInDay: 2 },
  },
  /** Comments, reviews and tickets: others read each, and some hear of it by a message. */
  words: {
    user: { inHour: 120 },
  },
  /** What hides, deletes, signs out or blocks: nobody has to wait with that until tomorrow. */
  withdrawal: {
    guests: { atOnce: 1000 },
    user: { atOnce: 100 },
  },
  /**
   * New ones, as each has all of the last 30 days are counted for the map. Somebody may hand over nine photos at once
   * several times a day, or send those of a month offline.
   */
  catch: {
    user: { inDay: 500 },
  },
  /** What the server has ready and a phone has yet to take. The largest answers hold the points of a day's tracks. */
  answer: {
    guests: { megabytesAtOnce: 50 },
    user: { megabytesAtOnce: 50 },
  },
} satisfies Record<string, Limits>

export type Kind = keyof typeof limits
