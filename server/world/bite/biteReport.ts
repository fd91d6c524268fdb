/*
 * Puts together the long Chinese advice for one day from a situation that is already reckoned,
 * looking up only the fishing rule itself. The outlook and the risks are there on every day.
 * Windows, technique, bait, gear and closing line come together, and only when the day has a
 * window. The windows are those of the whole day, so ones already past are listed too.
 */
import { fishingRuleAt } from '../geography/banZones'
import { baitToUse, conditions, dayInWords, sentence, warning, whereToFish, windowText } from './biteAdvice'
import type { BiteHour } from './biteIndex'
import type { BiteSituation } from './biteSituation'
import type { GoldenWindow } from './goldenWindows'

const section = (title: string, content: string) => ({ title, content })

/**
 * The report's number picks one by its remainder: 6 gives the third of these four. It has to be a
 * whole number from 0 up, or no line is found.
 */
const closings = [
  '鱼在水里，答案在竿上。',
  '早半小时到，多一条鱼。',
  '口好不贪，留鱼给明天。',
  '风平浪静是运气，平安回家是本事。',
]

/** The long form of the advice for one day: what a saved report holds. */
export function biteReport(situation: BiteSituation, number: number) {
  const rule = fishingRuleAt(situation.sky.place, situation.day)
  return {
    fishing_outlook: section('钓况概览', sentence(rule) + dayInWords(situation) + conditions(situation)),
    ...(situation.windows.length > 0 && howToFish(situation, number)),
    risk_reminder: section('风险提示', risks(situation)),
  }
}

/** Left out of a day on which nobody should go. */
const howToFish = (situation: BiteSituation, number: number) => ({
  bite_windows: biteWindows(situation),
  technique_suggestion: section('钓法建议', `主攻${whereToFish(situation)}。${situation.species.note}。`),
  bait_suggestion: section('饵料建议', `${baitToUse(situation)}。`),
  gear_recommendation: gear(situation),
  signature: closings[number % closings.length],
})

function biteWindows({ hours, windows }: BiteSituation) {
  return {
    title: '最佳窗口期',
    periods: windows.map(window => ({
      time: windowText(window),
      reason: `指数${window.avgScore}，${reasonOf(hours[middleOf(window)]!)}`,
    })),
    comment: '其余时段可以补窝、换位，不必死守。',
  }
}

/**
 * Rounded down, so 6 to 7 gives 6. It serves as an index into the hours, which works because they
 * begin at 00:00.
 */
const middleOf = ({ startHour, endHour }: GoldenWindow) => Math.floor((startHour + endHour) / 2)

function reasonOf({ hour, sky }: BiteHour): string {
  const air = `${sky.temperature.toFixed(0)}°C`
  if (hour >= 4 && hour <= 8) return `晨光初现鱼靠边，${air}`
  if (hour >= 16 && hour <= 19) return `傍晚光线转弱，${air}`
  if (hour > 8 && hour < 12) return `水温渐升鱼开口，${air}`
  return hour >= 12 && hour < 16 ? `水温全天最高，${air}` : `夜里安静，鱼敢靠边，${air}`
}

const item = (item_type: string, recommendation: string, reason: string) => ({
  item_type,
  recommendation,
  reason,
})

/**
 * A species without tackle for the chosen method falls through to the sea rig.
 */
function gear({ species, method }: BiteSituation) {
  const { float, lure, sea } = species
  const details =
    method === 'l' && lure
      ? [item('竿轮', lure.rod, '兼顾抛投和控鱼'), item('线组', lure.line, '细线远投，前导耐磨')]
      : method === 't' && float
        ? [item('线组', float.line, '够用就细，口更实'), item('鱼钩', float.hook, '配合饵团大小')]
        : [item('钓组', sea?.rig ?? '', '应付流水和礁石')]
  return { title: '装备推荐', content: `以${species.name}为目标，按常见个体搭配。`, details }
}

function risks(situation: BiteSituation): string {
  const { method, hours } = situation
  const coldest = Math.min(...hours.map(({ sky }) => sky.apparentTemperature))
  const hottest = Math.max(...hours.map(({ sky }) => sky.apparentTemperature))
  const usual = method === 'h' ? '留意涨潮退路，穿救生衣和防滑鞋。' : '雨后岸边湿滑，抛竿先看头顶电线。'
  // Cold goes first: a day that feels like 5 at dawn and 36 at noon warns of the cold alone.
  const air = coldest < 8 ? '早晚体感寒冷，注意保暖。' : hottest > 35 ? '午间闷热，注意防晒补水。' : ''
  return sentence(warning(situation)) + air + usual
}
