import { anyText, listOf, orElse, record, text, wholeNumber } from '../../base/readers'
import type { Sign } from '../../common/art/signs'
import { preference } from '../../store/preferences'
import { canonicalHexColor } from '../hexColor'

export interface MarkerCategory {
  key: string
  name: string
  group: string
  /** Drawn inside the pin. */
  sign: Sign
  colour: string
}

/** In the order in which they are offered. */
export const markerCategories: readonly MarkerCategory[] = [
  category('fishing_spot', '钓点', '钓鱼', 'hook', '#3B82F6'),
  category('tag1', '商店', '常用', 'shop', '#7A5AF8'),
  category('tag2', '风景点', '常用', 'scenery', '#2E7DFF'),
  category('tag3', '餐馆', '常用', 'meal', '#FF8A00'),
  category('tag4', '住宿', '常用', 'bed', '#F97316'),
  category('tag5', '医疗', '常用', 'cross', '#FF4D4F'),
  category('water_supply', '补水点', '常用', 'cup', '#12B886'),
  category('endpoint', '终点', '常用', 'flag', '#FF4D6D'),
  category('command', '指挥中心', '常用', 'tower', '#F59E0B'),
  category('crossroad', '路口', '户外', 'signpost', '#9A3412'),
  category('water_source', '水源', '户外', 'drop', '#14B8A6'),
  category('toilet', '卫生间', '户外', 'toilet', '#64748B'),
  category('rest', '休息点', '户外', 'bench', '#F59E0B'),
  category('camp', '露营点', '户外', 'tent', '#22C55E'),
  category('danger', '危险点', '户外', 'warning', '#EF4444'),
  category('cliff', '陡壁', '户外', 'cliff', '#475569'),
  category('waterfall', '瀑布', '户外', 'waterfall', '#2DD4BF'),
  category('summit', '山顶', '户外', 'summit', '#16A34A'),
  category('cave', '山洞', '户外', 'cave', '#334155'),
  category('stairs', '台阶', '户外', 'stairs', '#EAB308'),
  category('fishing_bank', '野钓', '钓鱼', 'rod', '#3B82F6'),
  category('fishing_stream', '溪钓', '钓鱼', 'river', '#2DD4BF'),
  category('fishing_reservoir', '库钓', '钓鱼', 'dam', '#EAB308'),
  category('fishing_pond', '塘钓', '钓鱼', 'pond', '#A78BFA'),
  category('fishing_boat', '船钓', '钓鱼', 'boat', '#F59E0B'),
  category('fishing_sea', '海钓', '钓鱼', 'waves', '#38BDF8'),
  category('fishing_ice', '冰钓', '钓鱼', 'snow', '#34D399'),
  category('fishing_river', '河钓', '钓鱼', 'river', '#60A5FA'),
  category('fishing_blackpit', '黑坑', '钓鱼', 'fish', '#0F172A'),
  category('fishing_other', '其他', '钓鱼', 'hook', '#14B8A6'),
]

function category(key: string, name: string, group: string, sign: Sign, colour: string): MarkerCategory {
  return { key, name, group, sign, colour }
}

const fallback = markerCategories[0]!
const builtIn = new Map(markerCategories.map(each => [each.key, each]))

/** Categories that users of older versions have made; nothing makes new ones. */
const customIcons = preference(
  'mapMarkerCustomIconsV1',
  listOf(
    record({
      id: text,
      name: text,
      glyphPresetId: text,
      colorHex: orElse(canonicalHexColor, fallback.colour),
      updatedAt: orElse(wholeNumber, 0),
    }),
  ),
  [],
)

/** Categories that came inside of a marker; other markers may name them by their key alone. */
const broughtAlong = new Map<string, MarkerCategory>()

/** Reads the keys of old versions, too; the usual category stands for an unknown one. */
export function markerCategoryOf(key: unknown): MarkerCategory {
  const word = anyText(key)?.trim() ?? ''
  const known = /^[1-5]$/.test(word) ? `tag${word}` : word
  return customCategory(known) ?? broughtAlong.get(known) ?? builtIn.get(known) ?? fallback
}

function customCategory(key: string): MarkerCategory | undefined {
  const newest = customIcons
    .get()
    .filter(({ id, glyphPresetId }) => id === key && signOf(glyphPresetId))
    .sort((a, b) => b.updatedAt - a.updatedAt)[0]
  return newest && category(key, newest.name, '自定义', signOf(newest.glyphPresetId)!, newest.colorHex)
}

/** The sign of a category that a user has made. Those from an old icon font ("sys_") are drawn as the usual one. */
function signOf(glyphKey: string): Sign | undefined {
  return builtIn.get(glyphKey)?.sign ?? (glyphKey.startsWith('sys_') ? fallback.sign : undefined)
}

/** A category that is stored in a marker's own style. */
export interface EmbeddedCategory {
  id: string
  name: string
  glyphPresetId: string
  colour: string
}

/** Makes it known to other markers. Gives nothing when it has no sign. */
export function registerEmbedded({
  id,
  name,
  glyphPresetId,
  colour,
}: EmbeddedCategory): MarkerCategory | undefined {
  const sign = signOf(glyphPresetId)
  if (!id || !sign) return undefined
  const carried = category(id, name || markerCategoryOf(glyphPresetId).name, '自定义', sign, colour)
  broughtAlong.set(id, carried)
  return carried
}
