/**
 * The shape of an explanation, a heading with its paragraph, which the two tables below fill for
 * the tide page and the moon page. Both tables are checked against it with `satisfies` and not
 * annotated with the record type, so an entry lacking a title or text fails to compile while the
 * exact keys stay known. TideTermKey is built from those keys: adding or renaming a tide term
 * changes that type, too, and the compiler then finds uses of a key that is gone.
 */
export interface Term {
  title: string
  text: string
}

/** What stands behind the information icons of the tide page. */
export const terms = {
  tideHeight: {
    title: '潮高',
    text: '潮高是某一时刻海面相对参考基准面的高度，常用单位是米(m)。同一站点的潮高变化，决定了滩涂裸露范围与近岸水深变化。',
  },
  currentSpeed: {
    title: '流速',
    text: '流速表示单位时间内海水移动快慢，常见单位 m/s 或节(kn)。它直接决定体感阻力、站位稳定性和装备操控难度。',
  },
  highTide: {
    title: '满潮',
    text: '满潮是一个潮汐周期内水位接近最高点的时刻。满潮前后常见流态变化和近岸水深快速抬升。',
  },
  lowTide: {
    title: '干潮',
    text: '干潮是一个潮汐周期内水位接近最低点的时刻。很多人把它当成主要赶海窗口，但核心是“干潮后回涨速度”。',
  },
  windSpeed: {
    title: '风速',
    text: '风速是单位时间内空气水平运动速度。对赶海和钓鱼的影响非常直接：体感、浪况、抛投稳定性都会被放大。',
  },
  windDirection: {
    title: '风向',
    text: '风向表示风从哪个方向吹来。相同风速下，岸线朝向不同会导致体感和浪况差异。',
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
} as const satisfies Record<string, Term>

export type TideTermKey = keyof typeof terms

/** The same on the moon page. */
export const moonTerms = {
  moonPhase: { title: '月相', text: '月相表示月亮在一个朔望月中的形态变化，会影响夜间亮度和鱼群行为。' },
  moonAge: { title: '月龄', text: '月龄是从新月开始累计的天数，0 天附近为新月，约 14-15 天为满月。' },
  illumination: { title: '光照率', text: '光照率表示月面被太阳照亮的比例，通常越低夜间越暗。' },
} as const satisfies Record<string, Term>
