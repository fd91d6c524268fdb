import { type LineLetter, lettersAlongWays } from './lineNames'
import { type Placed, placedNames } from './placedNames'
import { namesShowOn } from './signs'

/** What the letters of a zoom take up: one picture of the whole world, so that no tile cuts or repeats a name. */
interface Lettering {
  names: Placed[]
  letters: LineLetter[]
}

const letterings = new Map<string, Lettering>()

export function letteringOf(zoom: number, underApp: boolean): Lettering {
  const key = `${zoom} ${underApp}`
  const known = letterings.get(key)
  if (known) return known
  const { names, taken } = placedNames(zoom, underApp)
  const lettering = { names, letters: lettersAlongWays(zoom, taken, underApp && namesShowOn(zoom)) }
  letterings.set(key, lettering)
  return lettering
}
