import { placeKind } from '../../src/shared/placeKind'
import type { Place } from './places'

/** What a spot's name tells of its shore. */
const shores = [
  { sign: /礁|崖|角$/, points: 30, says: '礁石多，容易藏鱼，下竿前先看好退路', isReef: true },
  { sign: /口$/, points: 29, says: '水流交汇，鱼常路过' },
  { sign: /桥/, points: 28, says: '桥墩挡流，鱼爱停留' },
  { sign: /堤|坝|闸|码头/, points: 25, says: '堤脚水深，鱼贴边走' },
  { sign: /湾|池|水库/, points: 22, says: '水流平缓，适合守钓' },
]
const plainShore = { points: 18, says: '岸线平直，要多走几步找鱼', isReef: false }

/** The sign nearest the name's end holds: 竹坝农场湾 is a 湾. */
export function shoreOf({ kind, name }: Pick<Place, 'kind' | 'name'>) {
  if (kind === placeKind.bridge) return shores[2]!
  for (let start = name.length - 1; start >= 0; start--) {
    const shore = shores.find(({ sign }) => sign.test(name.slice(start)))
    if (shore) return shore
  }
  return plainShore
}
