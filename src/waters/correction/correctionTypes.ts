import { lakesLayer, riversLayer } from '../../map/dataLayers/layerCategory'
import { byKind, placeKind } from '../../shared/placeKind'

interface CorrectionField {
  key: string
  label: string
  /** Stands above this field and those that follow. */
  heading?: string
  hint?: string
  example?: string
  /** A line of text unless told otherwise. */
  input?: 'phone' | 'date' | 'time'
  choices?: string[]
}

export interface CorrectionType {
  id: string
  label: string
  fields: CorrectionField[]
  /** What the report carries of the fields, when that is not each one by itself. */
  attached?: (told: (key: string) => string) => string[]
}

/** What can be wrong with a place, in the order in which it is offered. */
const correctionTypes = {
  basic_info: {
    label: '基础信息',
    fields: [
      { key: 'name', label: '名称', hint: '请输入正确的名称' },
      { key: 'address', label: '详细地址', hint: '请输入正确的详细地址' },
    ],
  },
  location: { label: '位置标注', fields: [] },
  time_fee: {
    label: '时间收费',
    fields: [
      { key: 'openTimeStart', heading: '开放时间', label: '开始时间', input: 'time' },
      { key: 'openTimeEnd', label: '结束时间', input: 'time' },
      { key: 'fee', label: '收费标准', hint: '例如: 免费 或 50元/天' },
    ],
    attached: told => {
      const [start, end] = [told('openTimeStart'), told('openTimeEnd')]
      return [start && end && `${start}-${end}`, told('fee')]
    },
  },
  contact: {
    label: '联系方式',
    fields: [{ key: 'phone', label: '联系电话', hint: '请输入正确的联系电话', input: 'phone' }],
  },
  facilities: { label: '设施服务', fields: [] },
  rules: { label: '规则制度', fields: [] },
  fish_species: {
    label: '鱼种信息',
    fields: [
      {
        key: 'fishSpecies',
        label: '实际鱼种',
        hint: '请输入实际鱼种，用逗号分隔',
        example: '例如: 鲫鱼,鲤鱼,草鱼,鳊鱼',
      },
    ],
  },
  fishing_ban: {
    label: '禁钓提醒',
    fields: [
      {
        key: 'banReason',
        label: '禁钓原因',
        hint: '请选择禁钓原因',
        choices: ['封闭禁钓期', '鱼类繁殖期', '水质污染', '施工维护', '干旱缺水', '其他原因'],
      },
      { key: 'banStartDate', label: '禁钓开始日期', hint: '请选择开始日期', input: 'date' },
      {
        key: 'banEndDate',
        label: '预计结束日期',
        hint: '请选择结束日期',
        input: 'date',
      },
    ],
  },
  water_quality: {
    label: '水质水位',
    fields: [
      {
        key: 'waterQuality',
        label: '水质状况',
        hint: '请选择水质状况',
        choices: ['优 - 清澈见底', '良 - 较清澈', '中 - 略浑浊', '差 - 浑浊', '污染 - 异味/变色'],
      },
      {
        key: 'waterLevel',
        label: '水位情况',
        hint: '请选择水位情况',
        choices: ['非常高 - 接近警戒线', '偏高 - 高于正常', '正常', '偏低 - 低于正常', '非常低 - 干涸严重'],
      },
    ],
  },
  images: { label: '更新照片', fields: [] },
  closed: {
    label: '已关闭',
    fields: [
      {
        key: 'closedReason',
        label: '关闭原因',
        hint: '请选择关闭原因',
        choices: ['永久关闭', '季节性关闭', '整修中', '承包转让', '政策原因', '其他原因'],
      },
    ],
  },
  other: { label: '其他问题', fields: [] },
} satisfies Record<string, Omit<CorrectionType, 'id'>>

type Asked = readonly (keyof typeof correctionTypes)[]
const ofAnyPlace: Asked = ['basic_info', 'location', 'images']

/** What is asked of each kind besides "其他问题". */
const askedOf = byKind<Asked>({
  // Rivers and lakes have numbers of their own here, and are asked for everything.
  [placeKind.water]: [],
  [placeKind.spot]: [...ofAnyPlace, 'fish_species', 'fishing_ban', 'water_quality'],
  [placeKind.fishingGround]: [
    ...ofAnyPlace,
    'time_fee',
    'contact',
    'facilities',
    'rules',
    'fish_species',
    'closed',
  ],
  [placeKind.bridge]: [...ofAnyPlace, 'fish_species', 'fishing_ban'],
  // What a catch or a station tells is not the app's to correct.
  [placeKind.catch]: [],
  [placeKind.qualityStation]: [],
  [placeKind.levelStation]: [],
  [placeKind.tideStation]: [],
  [placeKind.shop]: [...ofAnyPlace, 'contact', 'facilities', 'closed'],
  [placeKind.market]: [...ofAnyPlace, 'time_fee', 'contact', 'closed'],
  [placeKind.marker]: ofAnyPlace,
})

export function correctionTypesFor(reviewType: number): CorrectionType[] {
  const isWater = reviewType === riversLayer || reviewType === lakesLayer
  const asked: readonly string[] = ['other', ...(askedOf[reviewType] ?? [])]
  return Object.entries(correctionTypes)
    .filter(([id]) => isWater || asked.includes(id))
    .map(([id, type]) => ({ id, ...type }))
}
