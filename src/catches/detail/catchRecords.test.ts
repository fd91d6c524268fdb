/*
 * Pins down how the readers turn loose server records into catches, weather and comments: which
 * spellings they accept, what they drop, and when a day is named.
 */
import { expect, test } from 'vitest'
import { formatDay } from '../../common/days'
import { deployment } from '../../platform/deployment'
import { readCommentPage } from './catchComment'
import { awardTexts, dayOfWeather, placeText, readCatchDetail } from './catchDetail'
import { readCatchWeather } from './catchWeather'

/**
 * The id is there because a record can't be read without one; given as a number, it comes out as
 * the text 7.
 */
const detail = (fields: object) => readCatchDetail({ id: 7, ...fields })!

test('a catch keeps what can be read, and makes nothing up for the rest', () => {
  const bare = detail({ picList: 'x', fishWeight: 0, fishLength: null, address: ' NULL ', isPraise: 'TRUE' })
  // `toEqual` passes over properties that are undefined, so this holds whether unreadable fields
  // are absent or merely undefined.
  expect(bare).toEqual({ id: '7', praised: true })
  expect([placeText(bare), awardTexts(bare)]).toEqual([undefined, []])
  const { photos, praiseNum } = detail({ picList: ['', ' null ', '/a.jpg', '//b.cn/c.jpg'], praiseNum: '12' })
  // Blank entries go, a bare path gets the image host, and an address without a scheme gets https.
  expect([photos, praiseNum]).toEqual([[`${deployment.imageHost}/a.jpg`, 'https://b.cn/c.jpg'], 12])
  expect(readCatchDetail({ id: '', catchId: '9' })?.id).toBe('9')
})

test('a time means the same in seconds, milliseconds and as a text', () => {
  // The last text is China time: 11:06:40 there is 03:06:40 UTC, the same moment as 1,777,000,000
  // seconds.
  const times = [1_777_000_000, 1_777_000_000_000, '1777000000', '2026-04-24 11:06:40']
  expect(new Set(times.map(createTime => Number(detail({ createTime }).createTime)))).toEqual(
    new Set([1_777_000_000_000]),
  )
  expect(detail({ createTime: ' 3小时前 ' }).createTime).toBe('3小时前')
})

test('the hour of the weather names its day unless the catch was published on it', () => {
  const dayFor = (fishTime: string | undefined, createTime: string) => {
    const day = dayOfWeather(detail({ fishTime, createTime }))
    return day && formatDay(day, 'MM-dd')
  }
  // 13:59 rounds to 14:00 on the 30th, and the catch was published on another day.
  expect(dayFor('2026-07-30 13:59:00', '2026-08-01 00:01:00')).toBe('07-30')
  expect(dayFor('2026-07-30 05:31:00', '2026-07-30 08:40:00')).toBeUndefined()
  // Its weather is that of midnight.
  expect(dayFor('2026-07-30 23:50:00', '2026-07-30 23:55:00')).toBe('07-31')
  // A relative time is no `Date`, so the days can't be compared and the day is named.
  expect(dayFor('2026-07-30 05:31:00', '3小时前')).toBe('07-30')
  expect(dayFor(undefined, '2026-07-30 08:40:00')).toBeUndefined()
})

test('conditions that the server filled with zeros are none', () => {
  expect(
    readCatchWeather({ weather: '', hours: null, temperature: 0, pressure: '0', score: 0 }),
  ).toBeUndefined()
  // A single figure other than zero is enough to keep the record.
  expect(readCatchWeather({ temperature: 0, pressure: 0, score: 1 })).toMatchObject({ score: 1 })
})

test('comments come under older and newer names, with odd ones left out', () => {
  const subList = ['x', { nickName: '李', content: '好' }, { usersNickname: '王', remindUserNickname: '李' }]
  const page = readCommentPage({
    records: [{ id: 1, praise: 3.9, usersNickname: '', nickName: '陈', subList }, 'x', {}],
    pages: 0,
  })
  // The empty `usersNickname` gives way to `nickName`, 3.9 is cut to 3, entries without an id are
  // dropped, and 0 pages count as 1.
  expect(page).toMatchObject({ pages: 1, items: [{ id: '1', praiseNum: 3, nickname: '陈' }] })
  // Of the three replies only the plain text 'x' is lost.
  expect(page?.items.map(({ replies }) => replies.length)).toEqual([2])
})
