/*
 * Checks how spotNow changes a told answer once a storm is known, at clock times before and during
 * it. Each case runs a raw server answer through readSpotDetail first, so the field names here are
 * the server's.
 */
import { expect, test } from 'vitest'
import { grounds } from '../../shared/sky/danger'
import type { Stretch } from '../../shared/sky/judgement'
import { readSpotDetail } from './spotDetail'
import { spotNow } from './spotNow'

/**
 * The offset is written out, so the tests don't depend on the time zone of the machine.
 */
const at = (clock: string) => new Date(`2027-07-20T${clock}:00+08:00`)
const [from, until] = [at('18:00'), at('22:00')]
const storm: Stretch = { from, until, closes: grounds, dangers: [{ danger: 'storm', from, until }] }

const fields = {
  aiAnalysis: {
    score: 81,
    aiAdvice: '今日黑鲷黄金时段18:00-20:00，东风2级。',
  },
  dayWeather: { temperature: { min: 24, max: 28 }, suggestion: '黑鲷活跃，值得出钓。' },
  dataAnalysis: { goldenWindowList: [{ startHour: 18, endHour: 20 }] },
}
const shown = (told: object, dangers: Stretch[], clock: string) => {
  const { advice, weather, figures } = spotNow(readSpotDetail(told)!, dangers, at(clock))
  return [advice?.score, advice?.aiAdvice, weather?.suggestion, figures?.goldenWindows.length]
}

// The storm from 18:00 to 22:00 covers the whole window from 18 to 20, so no best hour is left
// even at 10:10. The score stays 81 until the storm has begun and is 20 at 18:10.
test('what a spot’s older answer recommends gives way to a storm of which the phone has heard since', () => {
  const { aiAdvice } = fields.aiAnalysis
  expect(shown(fields, [], '10:10')).toEqual([81, aiAdvice, '黑鲷活跃，值得出钓。', 1])
  expect(shown(fields, [storm], '10:10')).toEqual([81, undefined, undefined, 0])
  expect(shown(fields, [storm], '18:10')[0]).toBe(20)
})

test('without a word of the server’s the temperatures speak, but neither in a storm nor where nobody may fish', () => {
  const dayWeather = { temperature: { min: 24, max: 28 } }
  expect(shown({ dayWeather }, [], '10:10')[2]).toBe('天气适宜,适合作钓')
  expect(shown({ dayWeather }, [storm], '10:10')[2]).toBeUndefined()
  expect(shown({ dayWeather, feedbackTags: ['禁钓'] }, [], '10:10')[2]).toBeUndefined()
})
