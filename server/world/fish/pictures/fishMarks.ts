/*
 * Draws the pattern on a fish's skin as SVG. marksOf picks a drawer by the mark's kind and hands
 * it the look, the colour and a count, 6 where none is given. The drawers place their marks by the
 * body's edges and may reach past them, since drawFish clips the result to the body.
 */
import { edges, length, n, steps, through, xOf } from './fishBody'
import type { FishLook } from './fishLook'

interface Drawn {
  look: FishLook
  colour: string
  count: number
}

/** A place on the body: `share` is 0 on the back and 1 on the belly. */
function at(look: FishLook, t: number, share: number) {
  const { top, bottom } = edges(look, t)
  return { x: xOf(t), y: top + (bottom - top) * share }
}

function bars({ look, colour, count }: Drawn) {
  // For bars and dots the count must be at least 2, as steps divides by one less.
  const width = (length / count) * 0.38
  const paths = steps(0.26, 0.94, count - 1).map(t => {
    const { top, bottom } = edges(look, t)
    const tall = (bottom - top) * (look.marks?.reach ?? 0.8)
    return `M${n(xOf(t) - width / 2)} ${n(top)}h${n(width)}l${n(-width * 0.3)} ${n(tall)}h${n(-width * 0.4)}z`
  })
  return `<path d="${paths.join('')}" fill="${colour}"/>`
}

/**
 * Here the count is the stroke's width.
 */
function line({ look, colour, count }: Drawn) {
  const points = steps(0.2, 1, 30).map(t => at(look, t, 0.46 - 0.1 * Math.sin(t * Math.PI)))
  return `<path d="M${through(points)}" stroke="${colour}" stroke-width="${count}" fill="none"/>`
}

function scales({ look, colour }: Drawn) {
  const edgesOfScales = steps(0.16, 0.84, 6).flatMap((share, row) =>
    steps(0.24, 0.95, 17).map(t => {
      // Odd rows move by half the distance between two scales, which is about 0.042, so that the
      // rows interlock.
      const { x, y } = at(look, t + (row % 2) * 0.021, share)
      return `M${n(x)} ${n(y - 9)}q-11 9 0 18`
    }),
  )
  return `<path d="${edgesOfScales.join('')}" stroke="${colour}" stroke-width="2.4" fill="none"/>`
}

/** Bony ones, in rows along back, side and belly. */
function plates({ look, colour, count }: Drawn) {
  // steps yields both ends, so each row has one plate more than the count: 7 for 6.
  const rows = [0.04, 0.5, 0.93].flatMap(share =>
    steps(0.26, 0.96, count).map(t => {
      const { x, y } = at(look, t, share)
      return `M${n(x - 13)} ${n(y)}l13 -9l13 9l-13 9z`
    }),
  )
  return `<path d="${rows.join('')}" fill="${colour}"/>`
}

/** Steps of the golden ratio scatter evenly without a pattern. */
const scattered = (size: number, reach: number) => (drawn: Drawn) => {
  const { look, colour, count } = drawn
  const dots = steps(0, count - 1, count - 1).map(i => {
    // Nothing is random, so a look gives the same dots each time: of 6, the second lies at 0.624
    // of the length.
    const { x, y } = at(look, 0.08 + 0.88 * ((i * 0.618) % 1), 0.1 + reach * ((i * 0.382 + i / count) % 1))
    return `<ellipse cx="${n(x)}" cy="${n(y)}" rx="${n(size * (1 + (i % 3) * 0.22))}" ry="${n(size * 0.85)}"/>`
  })
  return `<g fill="${colour}">${dots.join('')}</g>`
}

const kinds = { bars, line, scales, plates, spots: scattered(6, 0.62), blotches: scattered(17, 0.7) }

export const marksOf = (look: FishLook) =>
  look.marks ? kinds[look.marks.kind]({ look, colour: look.marks.colour, count: look.marks.count ?? 6 }) : ''
