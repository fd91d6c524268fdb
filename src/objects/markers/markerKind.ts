import { anyText } from '../../base/readers'
import type { Sign } from '../../shared/signs'

export const kindGroups = ['常用', '户外', '钓鱼'] as const

/** What a marker stands for. */
export interface MarkerKind {
  /** Stored in markers, so it never changes. */
  key: string
  name: string
  group: (typeof kindGroups)[number] | '自定义'
  /** Drawn inside the pin. */
  sign: Sign
  colour: string
  /** Stands in the strip above all groups, too. */
  inStrip?: true
}

/** In the order in which they are offered. */
export const markerKinds: readonly MarkerKind[] = [
  { key: 'fishing_spot', name: '钓点', group: '钓鱼', sign: 'hook', colour: '#3B82F6', inStrip: true },
  { key: 'tag1', name: '商店', group: '常用', sign: 'shop', colour: '#7A5AF8', inStrip: true },
  { key: 'tag2', name: '风景点', group: '常用', sign: 'scenery', colour: '#2E7DFF', inStrip: true },
  { key: 'tag3', name: '餐馆', group: '常用', sign: 'meal', colour: '#FF8A00', inStrip: true },
  { key: 'tag4', name: '住宿', group: '常用', sign: 'bed', colour: '#F97316', inStrip: true },
  { key: 'tag5', name: '医疗', group: '常用', sign: 'cross', colour: '#FF4D4F', inStrip: true },
  { key: 'water_supply', name: '补水点', group: '常用', sign: 'cup', colour: '#12B886', inStrip: true },
  { key: 'endpoint', name: '终点', group: '常用', sign: 'flag', colour: '#FF4D6D', inStrip: true },
  { key: 'command', name: '指挥中心', group: '常用', sign: 'tower', colour: '#F59E0B', inStrip: true },
  { key: 'crossroad', name: '路口', group: '户外', sign: 'signpost', colour: '#9A3412', inStrip: true },
  { key: 'water_source', name: '水源', group: '户外', sign: 'drop', colour: '#14B8A6', inStrip: true },
  { key: 'toilet', name: '卫生间', group: '户外', sign: 'toilet', colour: '#64748B', inStrip: true },
  { key: 'rest', name: '休息点', group: '户外', sign: 'bench', colour: '#F59E0B' },
  { key: 'camp', name: '露营点', group: '户外', sign: 'tent', colour: '#22C55E' },
  { key: 'danger', name: '危险点', group: '户外', sign: 'warning', colour: '#EF4444' },
  { key: 'cliff', name: '陡壁', group: '户外', sign: 'cliff', colour: '#475569' },
  { key: 'waterfall', name: '瀑布', group: '户外', sign: 'waterfall', colour: '#2DD4BF' },
  { key: 'summit', name: '山顶', group: '户外', sign: 'summit', colour: '#16A34A' },
  { key: 'cave', name: '山洞', group: '户外', sign: 'cave', colour: '#334155' },
  { key: 'stairs', name: '台阶', group: '户外', sign: 'stairs', colour: '#EAB308' },
  { key: 'fishing_bank', name: '野钓', group: '钓鱼', sign: 'rod', colour: '#3B82F6' },
  { key: 'fishing_stream', name: '溪钓', group: '钓鱼', sign: 'river', colour: '#2DD4BF' },
  { key: 'fishing_reservoir', name: '库钓', group: '钓鱼', sign: 'dam', colour: '#EAB308' },
  { key: 'fishing_pond', name: '塘钓', group: '钓鱼', sign: 'pond', colour: '#A78BFA' },
  { key: 'fishing_boat', name: '船钓', group: '钓鱼', sign: 'boat', colour: '#F59E0B' },
  { key: 'fishing_sea', name: '海钓', group: '钓鱼', sign: 'waves', colour: '#38BDF8' },
  { key: 'fishing_ice', name: '冰钓', group: '钓鱼', sign: 'snow', colour: '#34D399' },
  { key: 'fishing_river', name: '河钓', group: '钓鱼', sign: 'river', colour: '#60A5FA' },
  { key: 'fishing_blackpit', name: '黑坑', group: '钓鱼', sign: 'fish', colour: '#0F172A' },
  { key: 'fishing_other', name: '其他', group: '钓鱼', sign: 'hook', colour: '#14B8A6' },
]

const builtIn = new Map(markerKinds.map(kind => [kind.key, kind]))
/** New markers have it, and those whose own kind this phone doesn't know. */
const usualKind = builtIn.get('fishing_spot')!

/** Reads the keys of old versions, too. */
export function markerKindOf(key: unknown): MarkerKind {
  const word = anyText(key)?.trim() ?? ''
  const known = /^[1-5]$/.test(word) ? `tag${word}` : word
  return builtIn.get(known) ?? usualKind
}

/** A kind that is stored in a marker's own style. */
export interface EmbeddedKind {
  key: string
  name: string
  /** The key of the kind whose sign it has. */
  drawnAs: string
  colour: string
}

/** Nothing when it has no sign. */
export function kindOfEmbedded({ key, name, drawnAs, colour }: EmbeddedKind): MarkerKind | undefined {
  // Signs from an old icon font are drawn as the usual one.
  const like = drawnAs.startsWith('sys_') ? usualKind : builtIn.get(drawnAs)
  return key && like ? { key, name: name || like.name, group: '自定义', sign: like.sign, colour } : undefined
}
