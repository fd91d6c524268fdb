import { LRUCache } from 'lru-cache'
import { world } from '../frame'
import { hasIcon } from './icons'
import { type Label, type Look, labels } from './labelList'
import { type LineLetter, lettersAlongWays } from './lineNames'
import { type Box, Room } from './Room'
import { appWritesNames, roomOfSigns } from './signs'
import { lengthOf } from './textLength'

/** Size in the app's pixels, colour on the map, and whether bold. */
export const styles: Record<Look, [size: number, colour: string, bold?: boolean]> = {
  capital: [14, '#2b2f36', true],
  city: [13, '#3a3f47', true],
  town: [12, '#4d535c'],
  village: [11, '#666b73'],
  sea: [13, '#4a7fae'],
  water: [11, '#3f7fb5'],
  island: [11.5, '#54595f'],
  hill: [11, '#6d7350'],
  park: [11, '#3c8a4a'],
  harbour: [11, '#3573a8'],
  beach: [11, '#a8762c'],
  sight: [11, '#8a5a9c'],
  station: [11.5, '#3d5f9e'],
  airport: [11.5, '#3d5f9e'],
  bridge: [11, '#5b6068'],
  shop: [10.5, '#b5652e'],
}

interface Placed extends Label {
  /** The text's middle, in the app's pixels of the whole world at this zoom. */
  left: number
  top: number
  width: number
  height: number
}

/** What the letters of a zoom take up: one picture of the whole world, so that no tile cuts or repeats a name. */
interface Lettering {
  names: Placed[]
  letters: LineLetter[]
}

/** Those of a zoom take a tenth of a second to work out, and up to five megabytes. */
const letterings = new LRUCache<string, Lettering>({ max: 4 })

/** Pixels by which the name of an area may make room for the app's signs. */
const moves = [0, 16, 30].flatMap(pixels =>
  Array.from({ length: pixels === 0 ? 1 : 24 }, (_, step) => {
    const turn = (step / 24) * 2 * Math.PI
    return [pixels * Math.sin(turn), -pixels * Math.cos(turn)] as const
  }),
)
const stays = moves.slice(0, 1)

/** `underApp`: for users, to whom the app writes names of its own. Those, and what they would cover, are left out. */
export function letteringOf(zoom: number, underApp: boolean): Lettering {
  const withoutApps = underApp && appWritesNames(zoom)
  const key = `${zoom} ${withoutApps}`
  const known = letterings.get(key)
  if (known) return known
  const room = withoutApps ? roomOfSigns(zoom) : new Room()
  const perUnit = (256 * 2 ** zoom) / world
  const names = labels
    .filter(({ from, to, byApp }) => zoom >= from && zoom <= to && !(withoutApps && byApp))
    .flatMap(label => {
      const places = withoutApps && !hasIcon(label.look) ? moves : stays
      const free = places.map(move => placed(label, perUnit, move)).find(({ box }) => room.claim([box]))
      return free ? [free.name] : []
    })
  const lettering = { names, letters: lettersAlongWays(zoom, room, withoutApps) }
  letterings.set(key, lettering)
  return lettering
}

function placed(
  label: Label,
  perUnit: number,
  [right, down]: readonly [number, number],
): { name: Placed; box: Box } {
  const [size] = styles[label.look]
  const width = lengthOf(label.text) * size
  const height = size * 1.25
  const y = label.y * perUnit
  // A point's name stands below its icon.
  const top = hasIcon(label.look) ? y + 9 : y - height / 2 + down
  const left = label.x * perUnit - width / 2 + right
  const upper = hasIcon(label.look) ? y - 8 : top
  return {
    name: { ...label, left, top, width, height },
    box: [left - 5, upper - 3, left + width + 5, top + height + 3],
  }
}
