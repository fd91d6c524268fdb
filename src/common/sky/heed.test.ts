/*
 * Checks what pages make of dangers on one fixed day: when going is forbidden, which parts of
 * recommended windows stay open, and when a text must give way because hours it names have closed.
 * Times carry China's offset, so the results don't hang on the time zone of the machine.
 */
import { expect, test } from 'vitest'
import { grounds } from '../../shared/sky/danger'
import type { Stretch } from '../../shared/sky/judgement'
import { isDangerousAt, openParts, stillTrue } from './heed'

const day = '2027-07-20'
const at = (clock: string) => new Date(`${day}T${clock}:00+08:00`)
/**
 * Without an end the stretch stays open, though its danger is listed until 23:59.
 */
const storm = (from: string, until?: string): Stretch => ({
  from: at(from),
  until: until ? at(until) : undefined,
  closes: grounds,
  dangers: [{ danger: 'storm', from: at(from), until: at(until ?? '23:59') }],
})

test('a page forbids to go from half an hour before a danger to its end, and neither for boats alone nor in ignorance', () => {
  const danger = storm('18:00', '20:00')
  const red = (stretch: Stretch) =>
    ['17:20', '17:40', '19:50', '20:10'].filter(clock => isDangerousAt([stretch], at(clock)))
  expect(red(danger)).toEqual(['17:40', '19:50'])
  expect(red({ ...danger, closes: ['boat'] })).toEqual([])
  const spells = danger.dangers.map(spell => ({ ...spell, danger: 'unknownAir' as const }))
  expect(red({ ...danger, dangers: spells })).toEqual([])
})

// Closing starts half an hour early and windows are cut at full hours: a storm from 07:00 closes
// from 06:30, so 5 to 8 keeps only 5 to 6. A window of 22 to 2 runs into the next day and misses a
// storm that ended at 04:00 this morning.
test.each([
  ['18:00', '20:00', [{ start: 5, end: 8 }], [{ start: 5, end: 8 }]],
  ['07:00', '20:00', [{ start: 5, end: 8 }], [{ start: 5, end: 6 }]],
  [
    '10:00',
    '11:00',
    [{ start: 7.5, end: 14 }],
    [
      { start: 7.5, end: 9 },
      { start: 11, end: 14 },
    ],
  ],
  ['04:00', undefined, [{ start: 5, end: 8 }], []],
  ['01:00', '04:00', [{ start: 22, end: 2 }], [{ start: 22, end: 2 }]],
])('a storm from %s to %s leaves of %j: %j', (from, until, windows, left) =>
  expect(openParts([storm(from, until)], day, windows)).toEqual(left),
)

const later = [storm('07:00', '08:00'), storm('17:00', '23:00')]
const reefsClose = { ...storm('17:00', '23:00'), closes: ['reef'] } as const

// The third argument is what is known now, the second what was known when the words were written.
// Only hours that were open then, are closed now and end after 10:00 blank the text; those after
// 明天 count from the next midnight.
test.each([
  ['鲫鱼开口不错。首选18:00-20:00。', [], later, false],
  ['鲫鱼开口不错。首选06:00-09:00。', [], later, true],
  // At 10:00 nobody goes by hours that are over.
  ['首选07:00-09:00。明天首选18:00-20:00，其次05:00-07:00。', [], later, true],
  // It may name a reef, unless that was known to be closed.
  ['首选18:00-20:00。钓位选礁角。', [], [reefsClose], false],
  ['首选18:00-20:00。钓位选避风的内湾和港池。', [reefsClose], [reefsClose], true],
])(
  'what was said of the day gives way where it names hours that closed since: %s',
  (words, before, now, isTrue) =>
    expect(stillTrue(words, { dangers: before }, now, at('10:00'))).toBe(isTrue ? words : ''),
)
