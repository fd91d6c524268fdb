/*
 * A fixed table of texts that explains each water quality indicator to people who fish, looked up
 * by the indicator's key. It computes nothing and compares no measured value with the ranges it
 * names. Because it is a Record over IndicatorKey, an indicator without an entry, or an entry
 * without one of its four texts, fails to compile.
 */
import type { IndicatorKey } from './waterQuality'

interface IndicatorInfo {
  /**
   * Text for reading, with comparison sign and unit written into it, as in "<0.5mg/L". The unit
   * isn't taken from the indicator table, so a change of unit there has to be repeated here by
   * hand.
   */
  idealRange: string
  summary: string
  /**
   * May name figures of its own, such as 5-20NTU for turbidity, which must be kept in step
   * separately from idealRange.
   */
  fishingEffect: string
  waterEffect: string
}

/** What an indicator tells an angler. */
export const indicatorInfo: Record<IndicatorKey, IndicatorInfo> = {
  temperature: {
    idealRange: '15-25°C',
    summary: '水温影响鱼类活跃度',
    fishingEffect:
      '春秋季节水温适中，鱼儿最活跃，是垂钓黄金时期。夏季高温时鱼类多在深水区避暑，冬季低温时鱼类少动少食。',
    waterEffect: '水温过高(>30°C)会导致水体溶解氧降低，影响水质。',
  },
  ph: {
    idealRange: '6.5-8.5',
    summary: '酸碱度影响鱼类生存',
    fishingEffect:
      'pH值在6.5-8.5之间最适合淡水鱼生存。偏酸或偏碱都会让鱼不爱咬钩。雨后pH值可能变化，需要观察鱼情。',
    waterEffect: 'pH值过高或过低会影响水生生物生存，理想范围为6-9。',
  },
  oxygen: {
    idealRange: '>5mg/L',
    summary: '氧气含量决定鱼类活力',
    fishingEffect:
      '溶解氧高的水域鱼儿活跃，咬钩积极。清晨和傍晚溶解氧较高，是垂钓好时机。水草多、有活水的地方溶解氧更充足。',
    waterEffect: '溶解氧≥5mg/L为优，<3mg/L时鱼类会缺氧上浮。',
  },
  conductivity: {
    idealRange: '<750μS/cm',
    summary: '反映水体矿物质含量',
    fishingEffect: '电导率适中的水域鱼类生长良好。过高可能是污染，过低可能是纯净水，都不利于鱼类生存。',
    waterEffect: '电导率反映水中离子总量，过高可能存在污染。',
  },
  turbid: {
    idealRange: '<10NTU',
    summary: '水体清澈度',
    fishingEffect:
      '浊度适中(5-20NTU)最好钓，水太清鱼儿警惕性高，水太浑影响视觉和溶氧。雨后水浑可以钓边，水清可以钓远。',
    waterEffect: '浊度越低水越清澈，但过低也不利于某些鱼类。',
  },
  permanganate: {
    idealRange: '<6mg/L',
    summary: '有机物污染程度',
    fishingEffect:
      '这个指标高说明水里有机物多，可能影响鱼类健康。有机物过多的水域鱼不爱开口，即使咬钩也容易跑鱼。',
    waterEffect: '反映水中有机污染程度，越低水质越好。',
  },
  ammoniaNitrogen: {
    idealRange: '<0.5mg/L',
    summary: '氮污染指标',
    fishingEffect:
      '氨氮过高的水域有刺激性气味，鱼类不爱聚集。选钓点时避开有异味的水域，选择活水和有水草的地方。',
    waterEffect: '氨氮是重要污染指标，过高会毒害鱼类。',
  },
  phosphorus: {
    idealRange: '<0.05mg/L',
    summary: '富营养化指标',
    fishingEffect: '总磷过高容易爆发蓝藻，水质恶化。蓝藻爆发时鱼口很差，应选择清洁水域或活水区域垂钓。',
    waterEffect: '磷是导致水体富营养化的关键因素。',
  },
  nitrogen: {
    idealRange: '<1.0mg/L',
    summary: '营养盐指标',
    fishingEffect: '氮含量适中的水域饵料丰富，鱼儿肥美。但过高会导致水质变差，影响鱼口。',
    waterEffect: '总氮与总磷共同影响水体富营养化程度。',
  },
  chlorophyll: {
    idealRange: '<0.01mg/L',
    summary: '藻类繁殖程度',
    fishingEffect:
      '叶绿素a高说明藻类多，适量藻类可为鱼类提供氧气，但过多会在夜间消耗氧气，导致鱼类缺氧上浮。',
    waterEffect: '反映浮游植物丰度，过高预示可能发生水华。',
  },
  algaeDensity: {
    idealRange: '<500万cells/L',
    summary: '蓝藻污染程度',
    fishingEffect: '蓝藻爆发时水面有绿色浮沫，鱼类很难咬钩。应避开蓝藻聚集区，选择上风口或有活水的位置。',
    waterEffect: '蓝藻过度繁殖会产生毒素，严重影响水质。',
  },
}
