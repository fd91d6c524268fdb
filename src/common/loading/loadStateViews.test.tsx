/*
 * Renders `EarlierNotice` to markup in two time zones: 13:20 in China stays 13:20 in both, and the
 * phone on Tokyo's clock is told that this is Beijing time.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { EarlierNotice } from './loadStateViews'

test.each([
  ['Asia/Shanghai', '显示的是 7月20日 13:20 的数据'],
  ['Asia/Tokyo', '显示的是 7月20日 13:20（北京时间）的数据'],
])('a phone in %s tells the age of what it shows by the clock of the hours below', (zone, told) => {
  vi.stubGlobal('navigator', { onLine: false })
  vi.stubEnv('TZ', zone)
  vi.useFakeTimers({ now: Date.parse('2027-09-01'), toFake: ['Date'] })
  const notice = renderToStaticMarkup(<EarlierNotice since={new Date('2027-07-20T13:20:00+08:00')} />)
  // Takes out the icon with its content, and of other elements just the tags.
  expect(notice.replace(/<svg.*<\/svg>|<[^>]+>/g, '')).toBe(told)
})
