export interface Term {
  title: string
  text: string
}

/** What stands behind the information icons of tide and weather pages. */
export const terms = {
  tideHeight: {
    title: '潮高',
    text: '潮高是某一时刻海面相对参考基准面的高度，常用单位是米(m)。同一站点的潮高变化，决定了滩涂裸露范围与近岸水深变化。',
  },
  currentSpeed: {
    title: '流速',
    text: '流速表示单位时间内海水移动快慢，常见单位 m/s 或节(kn)。它直接决定体感阻力、站位稳定性和装备操控难度。',
  },
  currentDirection: {
    title: '潮向',
    text: '潮向是水流运动方向。方向变化点往往伴随流速和鱼层行为变化。',
  },
  highTide: {
    title: '满潮',
    text: '满潮是一个潮汐周期内水位接近最高点的时刻。满潮前后常见流态变化和近岸水深快速抬升。',
  },
  lowTide: {
    title: '干潮',
    text: '干潮是一个潮汐周期内水位接近最低点的时刻。很多人把它当成主要赶海窗口，但核心是“干潮后回涨速度”。',
  },
  tideRange: {
    title: '潮差',
    text: '潮差是同一潮周期内满潮位与干潮位的高度差。大潮前后潮差最大，小潮前后最小。',
  },
  moonPhase: {
    title: '月相',
    text: '月相是月球受光面在地球视角下的形态变化。多数港口在新月和满月后有大潮；一天只涨落一次的港口，大潮则在月球偏南或偏北最远时到来。',
  },
  moonAge: {
    title: '月龄',
    text: '月龄是从朔（月初一）起算的天数，完整周期约 29.5 天。',
  },
  illumination: {
    title: '光照率',
    text: '光照率是月球可见受光面的比例，用于辅助判断月相阶段。',
  },
  tidalForce: {
    title: '潮汐引力强度',
    text: '潮汐引力强度反映天体引潮作用的相对变化趋势，用于说明潮汐节律强弱，但仍受站点地形和气象背景影响。',
  },
  windSpeed: {
    title: '风速',
    text: '风速是单位时间内空气水平运动速度。对赶海和钓鱼的影响非常直接：体感、浪况、抛投稳定性都会被放大。',
  },
  windDirection: {
    title: '风向',
    text: '风向表示风从哪个方向吹来。相同风速下，岸线朝向不同会导致体感和浪况差异。',
  },
  windScale: {
    title: '风级',
    text: '风级是按风速区间划分的等级。常见近岸活动里，4级以上体感与操作难度会明显上升。',
  },
  gust: {
    title: '阵风',
    text: '阵风是短时内明显高于平均风速的峰值风。很多风险来自阵风突增而不是平均风。',
  },
  humidity: {
    title: '湿度',
    text: '湿度反映空气含水程度。高湿环境会降低蒸发散热效率，体感更闷。',
  },
  pressure: {
    title: '气压',
    text: '气压变化常与天气系统变化同频。持续快速降压通常提示天气转差风险升高。',
  },
  visibility: {
    title: '能见度',
    text: '能见度是人在户外可分辨目标的大致距离。低能见度会显著放大迷向和协同风险。',
  },
  cloudCover: {
    title: '云量',
    text: '云量表示天空被云覆盖比例。影响体感辐射、光照和部分天气演变判断。',
  },
  precipProbability: {
    title: '降水概率',
    text: '降水概率表示预报时段内出现可测降水的概率，不代表全时段都在下雨。',
  },
  solarRadiation: {
    title: '辐射',
    text: '辐射值反映太阳能输入强度，常见单位 W/m²。高辐射下暴晒和脱水风险上升。',
  },
  sunriseSunset: {
    title: '日出日落',
    text: '日出日落是光照环境变化关键节点，会影响可视条件和体感温差。',
  },
  lifeIndex: {
    title: '生活指数',
    text: '生活指数是把多气象变量压缩成场景化建议的结果，用于快速判断当天舒适度与风险倾向。',
  },
  fishActivityIndex: {
    title: '活跃指数',
    text: '活跃指数是把潮汐、天气、时段等信号融合后的综合评分，用于快速判断当前鱼情活跃程度。',
  },
  bestFishingWindow: {
    title: '最佳垂钓时段',
    text: '最佳垂钓时段是基于多维指标筛选出的高概率时窗，常用于安排出钓主时段。',
  },
  openingIndex: {
    title: '开口指数',
    text: '开口指数是按小时细分的鱼口概率信号，用于精细化安排每个小时的策略。',
  },
  gearRecommendation: {
    title: '装备建议',
    text: '装备建议是结合目标鱼种、钓法和当下海况给出的实操配置建议。',
  },
  tacticalGuide: {
    title: '战术指引',
    text: '战术指引用于告诉你在当前窗口该“攻哪里、怎么攻、何时换策略”。',
  },
} as const satisfies Record<string, Term>

export type TideTermKey = keyof typeof terms

/** The moon page explains three of them in one sentence. */
export const moonTerms = {
  moonPhase: { title: '月相', text: '月相表示月亮在一个朔望月中的形态变化，会影响夜间亮度和鱼群行为。' },
  moonAge: { title: '月龄', text: '月龄是从新月开始累计的天数，0 天附近为新月，约 14-15 天为满月。' },
  illumination: { title: '光照率', text: '光照率表示月面被太阳照亮的比例，通常越低夜间越暗。' },
} as const satisfies Partial<Record<TideTermKey, Term>>
