import { expect, test } from 'vitest'
import { freshwaterFish } from '../fish/freshwaterFish'
import { biteSituation, fishingAdvice, tomorrowInWords } from './biteAdvice'

const outing = {
  place: { lat: 29.48, lng: 119.28, system: 'wgs84' },
  day: '2026-07-20',
  species: freshwaterFish[0]!,
  method: 't',
} as const

test.each([
  [90, /^15:00-17:00仍好过明天。明天首选\d\d:00-\d\d:00。$/],
  [1, /^明天首选\d\d:00-\d\d:00。$/],
])('once the golden hours are over, a rest of %i points is weighed against tomorrow', (score, words) => {
  const situation = biteSituation(outing)!
  const hours = situation.hours.map(({ hour, sky }) => {
    const points = hour < 14 ? 99 : hour >= 15 && hour <= 17 ? score : 1
    return { hour, score: points, sky: { ...sky, danger: undefined } }
  })
  expect(tomorrowInWords({ ...situation, hours, ahead: [], now: 14 })).toMatch(words)
})

test('nobody drives out for good hours next to a thunderstorm without hearing of them', () => {
  const place = { lat: 24.26, lng: 118.1, system: 'wgs84' } as const
  const species = freshwaterFish.find(({ name }) => name === '鲫鱼')!
  const evening = biteSituation({ ...outing, species, place, day: '2027-06-16' }, 21)!
  expect(tomorrowInWords(evening)).toBe('明天首选18:00-19:00，但前后有雷阵雨。')
})

test('where water freezes over, nobody is told where to stand', () => {
  const adviceIn = (lat: number) =>
    fishingAdvice(
      biteSituation({ ...outing, place: { lat, lng: 126.6, system: 'wgs84' }, day: '2027-12-10' }, 10)!,
    )
  expect(adviceIn(45.8)).toMatch(/不要踩上冰面。$/)
  expect(adviceIn(30)).toMatch(/。钓位选/)
})
