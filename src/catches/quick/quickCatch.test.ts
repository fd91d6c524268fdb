/*
 * Checks where guide links lead, and how readQuickCatch fills in defaults and converts loosely
 * typed values.
 */
import { expect, test } from 'vitest'
import { routeOfLink } from './guideLinks'
import { readQuickCatch } from './quickCatch'

test.each([
  ['/myCatch/index', '/my-catch'],
  ['/pages/fishCatch/detail?id=5', '/catch-fish-detail?id=5'],
  [' me/group?articleId=1', '/me/group?articleId=1'],
  ['/settings', undefined],
  ['', undefined],
])('the link %s leads to %s', (link, route) => expect(routeOfLink(link)).toBe(route))

test('a card is read whatever form its values have', () => {
  const read = (fields: object) => readQuickCatch(fields)
  // toEqual passes over undefined keys, so optional fields left out need no mention.
  expect(read({})).toEqual({
    localImg: '',
    hash: '',
    status: 0,
    release: 0,
    shareFriends: 1,
    fishLengthEs: true,
    fishWeightEs: true,
  })
  expect(
    read({ status: '2', fishLength: '12.5', fishWeight: 'abc', fishLengthEs: 'FALSE', fishWeightEs: 'yes' }),
  ).toMatchObject({ status: 2, fishLength: 12.5, fishLengthEs: false, fishWeightEs: true })
  // Only the second value exceeds 1e12, so it alone is divided by 1000 and both end as the same
  // seconds.
  const times = [1_700_000_000, 1_700_000_000_000].map(fishTime => read({ fishTime })?.fishTime)
  expect(times).toEqual([1_700_000_000, 1_700_000_000])
})
