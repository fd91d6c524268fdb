/*
 * Puts together the detail record of one species from its own entry and the encyclopedia article
 * found by its id. A protected species gets just a release notice under fishingRelated. For the
 * others the advice is assembled from whichever of the float, lure and sea sections the species
 * has, with the season and feeding times worded by the small helpers at the end. Missing optional
 * texts become empty strings and missing sizes null, so their keys stay in the answer.
 */
import type { Article } from '../world/fish/article'
import { articleOn } from '../world/fish/encyclopedia'
import type { BySeason, Species } from '../world/fish/species'

/** What the encyclopedia tells of a species beside its names and measures. */
export function speciesDetail(species: Species) {
  const article = articleOn(species.id)
  const [, goodFrom, goodTo] = species.warmth
  return {
    scientificName: species.scientificName,
    classifyGang: '辐鳍鱼纲',
    morphologicalDescription: article.looks,
    morphologicalTags: article.traits.join(','),
    dataSources:
      '按通行的鱼类常识整理，没有引用具体书目。发现错误，请在鱼类百科中打开这一鱼种，点右上角“报错”。',
    salinity: article.water,
    activeWaterLayer: article.layer,
    optimalTemperature: `${goodFrom}-${goodTo}`,
    habitat: article.habitat,
    geographicalDistribution: article.range,
    diet: article.food,
    reproductiveHabits: article.breeding ?? '',
    growthRate: article.growth ?? '',
    lifespan: article.lifespan ?? '',
    similarSpecies: article.similar ?? '',
    maximumLength: article.longest ?? null,
    maximumWeight: article.heaviest ?? null,
    nightActive: isNightActive(species),
    fishingRelated: species.protection
      ? {
          releaseSuggestions: `${species.protection}，禁止捕捞。${species.note}；受了伤的，请联系当地渔业部门救助。`,
        }
      : fishingAdvice(species, article),
  }
}

/** Null for the many that feed at night only now and then. */
function isNightActive({ light: { night } }: Species): boolean | null {
  // Both bounds count as clear cases: 0.8 gives true and 0.2 gives false, while 0.5 lies between
  // them and gives null.
  if (night >= 0.8) return true
  return night <= 0.2 ? false : null
}

/**
 * A missing tackle section leaves undefined in the lists, which filter(Boolean) removes. The spots
 * come from the first section present, in the order float, lure, sea, whereas the method list
 * holds an entry for every section there is. Without any of the three, the spots are empty and so
 * is the method list.
 */
function fishingAdvice(species: Species, article: Article) {
  const { note, weather, warmth, float, lure, sea } = species
  const tackle = float ?? lure ?? sea
  return {
    baitSelection: article.baits?.join(',') ?? '',
    // The app splits this at ASCII commas; those within a piece of advice are Chinese ones.
    fishingTips: [
      note,
      tackle && `${times(species)}最容易上钩`,
      weather && `鱼口好的天气：${weather}`,
      float && `台钓：${float.line}，${float.hook}`,
      lure && `路亚：${lure.line}，${lure.rod}`,
      sea && `海钓：${sea.rig}`,
    ]
      .filter(Boolean)
      .join(),
    suitableFishingSpots: tackle ? bySeason(tackle.spot).join() : '',
    jerkingTechniques: article.leading ?? '',
    releaseSuggestions: [
      article.isSpiny && '鳍上的硬棘会扎伤人，请用钳子摘钩，不要用手抓。',
      article.isAlien
        ? '外来物种，钓到后不要放回江河湖库。'
        : `未长大的小鱼和怀卵的亲鱼，${article.isSpiny ? '' : '请湿手轻拿，'}尽快放回水中。`,
    ]
      .filter(Boolean)
      .join(''),
    bestFishingPeriod: {
      季节: `水温${warmth[1]}–${warmth[2]}℃的季节`,
      时间: times(species),
      适宜钓场: article.venues ?? [],
      天气: {
        最好: weather ?? '',
        有微浪: species.likesWaves ? '鱼会靠岸觅食' : '找背风的水面',
      },
    },
    fishingMethodList: [
      float && {
        methodName: '台钓',
        method: {
          钓法要点: bySeason(float.bait).join('；'),
          钓具搭配: { 线组: float.line, 鱼钩: float.hook, 兼钓: float.alsoCatches },
        },
      },
      lure && {
        methodName: '路亚',
        method: { 钓法要点: bySeason(lure.bait).join('；'), 钓具搭配: { 线组: lure.line, 竿轮: lure.rod } },
      },
      sea && {
        methodName: '海钓',
        method: { 钓法要点: `用${sea.bait}`, 钓具搭配: { 钓组: sea.rig } },
      },
    ].filter(Boolean),
  }
}

const bySeason = ([cool, warm]: BySeason) => [`水凉时：${cool}`, `水暖时：${warm}`]

/** When it feeds most willingly. */
function times({ light: { night, twilight, day } }: Species): string {
  // Whatever comes within 0.1 of the best counts as equally good. With night 0.9, twilight 0.85
  // and day 0.3 the bar is 0.8, so twilight and night are named and day is not. The best itself
  // passes, so the text is not left empty.
  const best = Math.max(night, twilight, day) - 0.1
  const good = [twilight >= best && '清晨和傍晚', day >= best && '白天', night >= best && '夜里']
  return good.filter(Boolean).join('、')
}
