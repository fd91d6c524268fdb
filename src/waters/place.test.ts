/*
 * Checks the pure helpers for places and phone numbers: titles, icon names, phone texts and the
 * order of neighbours. They are called directly with small literals, without rendering or a
 * server. The icon checks also tie the names that the helpers build to the list of pictures, so a
 * new kind without its pictures fails here.
 */
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../base/coordinates'
import { placeKind } from '../shared/placeKind'
import { phoneNumbersOf, placePhoneText } from './phone'
import { isPlaceKind, nearestToUser, placePageTitle, pointDot, pointListIcon, pointMapIcon } from './place'
import { placePictureNames } from './placePictures'

// `phone.ts` imports the action sheet from this module, but the functions tested here don't use
// it, so an empty module is enough.
vi.mock('../common/popups/dialogs', () => ({}))

test('names and draws every kind of place, also those that only the server knows', () => {
  const titles = [1, 8, 10, 11, 18].map(placePageTitle)
  expect(titles).toEqual(['地图点位详情', '钓点详情', '桥梁详情', '地图点位详情', '菜市场详情'])
  expect([1, 12, 19].every(isPlaceKind)).toBe(true)
  expect([0, 2, 11, 16, 999].some(isPlaceKind)).toBe(false)
  // The list icon takes the marker's number as it is, so 9 gives tag9; without a number it is
  // tag1.
  expect([pointListIcon(19), pointListIcon(19, 9), pointListIcon(11)]).toEqual(['tag1', 'tag9', 'diaodian'])
  for (const kind of [...Object.values(placeKind), 999])
    expect(placePictureNames).toEqual(expect.arrayContaining([pointDot(kind), pointMapIcon(kind)]))
  // On the map only 1 to 5 count, also when given as text: '3' gives tag3, and 9 falls back to
  // tag5.
  expect([pointMapIcon(19, '3'), pointMapIcon(19, 9), pointMapIcon(1)]).toEqual(['tag3', 'tag5', 'diaodian'])
})

test('finds the phone numbers of a place wherever the server put them', () => {
  // The text 'null' and a blank count as missing, so the search goes on into `addressInfo`.
  expect(placePhoneText({ tel: 'null', phone: ' ', addressInfo: { tel: '0592-1234567' } })).toBe(
    '0592-1234567',
  )
  expect(placePhoneText({ tel: 'null' })).toBeUndefined()
  // Western and Chinese separators may be mixed. Spaces inside a number stay, and empty pieces are
  // dropped.
  expect(phoneNumbersOf('0592-1；139 0000 0000，;2,')).toEqual(['0592-1', '139 0000 0000', '2'])
  expect(phoneNumbersOf(' ; ，')).toEqual([])
})

test('lists neighbours by the way that it shows, which is the user’s own where he is known', () => {
  const listed = [
    { id: 'next', position: gcj02(24.5, 118) },
    { id: 'on the way', position: gcj02(24.2, 118) },
    { id: 'nowhere' },
  ]
  const ids = (near: Parameters<typeof nearestToUser>[0]) => nearestToUser(near, listed).map(({ id }) => id)
  // From latitude 24, the place at 24.2 is nearer than the one at 24.5; one without a position
  // goes last.
  expect(ids({ userPosition: gcj02(24, 118) })).toEqual(['on the way', 'next', 'nowhere'])
  // Without a user position all compare as equal, and the stable sort keeps the given order.
  expect(ids({})).toEqual(['next', 'on the way', 'nowhere'])
})
