/*
 * Checks that guide links lose prefix and outer spaces, keep their query, and give undefined for
 * unknown paths.
 */
import { expect, test } from 'vitest'
import { routeOfLink } from './guideLinks'

test.each([
  ['/myCatch/index', '/my-catch'],
  ['/pages/fishCatch/detail?id=5', '/catch-fish-detail?id=5'],
  [' me/group?articleId=1', '/me/group?articleId=1'],
  ['/settings', undefined],
  ['', undefined],
])('the link %s leads to %s', (link, route) => expect(routeOfLink(link)).toBe(route))
