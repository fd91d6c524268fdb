import { placeKind } from '../../common/placeKind'
import { lakesLayer as lake, riversLayer as river } from '../../map/dataLayers/layerCategory'

interface CorrectionField {
  key: string
  label: string
  /** Stands above this field and those that follow. */
  heading?: string
  hint?: string
  example?: string
  /** A line of text unless told otherwise. */
  input?: 'phone' | 'date' | 'time'
  /** The key of the date that must not come after this one. */
  notBefore?: string
  choices?: string[]
}

export interface CorrectionType {
  id: string
  label: string
  fields: CorrectionField[]
  /** What the report carries of the fields, when that is not each one by itself. */
  attached?: (told: (key: string) => string) => string[]
}

const { water, spot, fishingGround, bridge, shop, market, ...more } = placeKind

/** A water is corrected as a river or a lake; what a station or a catch says is not the app's to correct. */
const notAsked: number[] = [water, more.catch, more.qualityStation, more.levelStation, more.tideStation]
const anyPlace = [river, lake, ...Object.values(placeKind).filter(kind => !notAsked.includes(kind))]

/** What can be wrong with a place, and for which kinds that is asked. */
const correctionTypes: (CorrectionType & { kinds?: number[] })[] = [
  {
    id: 'basic_info',
    label: '基础信息',
    kinds: anyPlace,
    fields: [
      { key: 'name', label: '名称', hint: '请输入正确的名称' },
      { key: 'address', label: '详细地址', hint: '请输入正确的详细地址' },
    ],
  },
  { id: 'location', label: '位置标注', kinds: anyPlace, fields: [] },
  {
    id: 'time_fee',
    label: '时间收费',
    kinds: [river, lake, fishingGround, market],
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
  {
    id: 'contact',
    label: '联系方式',
    kinds: [river, lake, fishingGround, shop, market],
    fields: [{ key: 'phone', label: '联系电话', hint: '请输入正确的联系电话', input: 'phone' }],
  },
  { id: 'facilities', label: '设施服务', kinds: [river, lake, fishingGround, shop], fields: [] },
  { id: 'rules', label: '规则制度', kinds: [river, lake, fishingGround], fields: [] },
  {
    id: 'fish_species',
    label: '鱼种信息',
    kinds: [river, lake, spot, fishingGround, bridge],
    fields: [
      {
        key: 'fishSpecies',
        label: '实际鱼种',
        hint: '请输入实际鱼种，用逗号分隔',
        example: '例如: 鲫鱼,鲤鱼,草鱼,鳊鱼',
      },
    ],
  },
  {
    id: 'fishing_ban',
    label: '禁钓提醒',
    kinds: [river, lake, spot, bridge],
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
        notBefore: 'banStartDate',
      },
    ],
  },
  {
    id: 'water_quality',
    label: '水质水位',
    kinds: [river, lake, spot],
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
  { id: 'images', label: '更新照片', kinds: anyPlace, fields: [] },
  {
    id: 'closed',
    label: '已关闭',
    kinds: [river, lake, fishingGround, shop, market],
    fields: [
      {
        key: 'closedReason',
        label: '关闭原因',
        hint: '请选择关闭原因',
        choices: ['永久关闭', '季节性关闭', '整修中', '承包转让', '政策原因', '其他原因'],
      },
    ],
  },
  { id: 'other', label: '其他问题', fields: [] },
]

/** Every kind has at least "其他问题". */
export const correctionTypesFor = (reviewType: number): CorrectionType[] =>
  correctionTypes.filter(({ kinds }) => !kinds || kinds.includes(reviewType))
