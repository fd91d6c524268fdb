/*
 * Tests how the place of a catch is chosen, named and confirmed, with server and phone replaced by
 * answers that the tests hold in their hands. Latitudes serve as labels: 1 is the place a test
 * opens with, 3 the one found by name, the others are picked or located. Confirming is seen
 * through the page's close function, whose last argument is the chosen place. Fake timers step
 * over the pause after typing and let pending answers arrive.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { type Gcj02, gcj02 } from '../base/coordinates'
import { PageLife } from '../common/PageLife'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { LocationPrivacyModel, type LocationPrivacyProps } from './LocationPrivacyModel'

/** The test answers each question when it likes. */
const server = vi.hoisted(() => ({
  addresses: new Map<number, (answer: object | Error) => void>(),
  searched: [] as string[],
}))
// Each question waits under its latitude until the test calls the stored function with an answer
// or an Error. Asking again for the same latitude replaces the older entry, so a test reaches the
// question of its own model.
vi.mock('./api', () => ({
  reverseGeocode: ({ lat }: Gcj02) =>
    new Promise((resolve, reject) =>
      server.addresses.set(lat, answer => (answer instanceof Error ? reject(answer) : resolve(answer))),
    ),
  // Echoes the keyword as the title, so the list of keywords shows which questions were sent.
  searchPlacesByKeyword: async (_: Gcj02, keyword: string) => {
    server.searched.push(keyword)
    return [{ title: keyword, address: '环岛南路', city: '厦门市', position: gcj02(3, 118) }]
  },
}))
/**
 * Hoisted because vi.mock is moved above the imports and its factories read this object. Both ways
 * of locating give the same fix, and beforeEach doesn't reset it, so a test that sets it clears it
 * at its end.
 */
const located = vi.hoisted(() => ({ fix: undefined as object | undefined }))
vi.mock('./locationService', () => ({ getCurrentLocation: async () => located.fix }))
vi.mock('./startPosition', () => ({ locateOnWish: async () => located.fix }))

describe('the place of a catch', () => {
  const close = vi.fn()
  const open = (props: Partial<LocationPrivacyProps> = {}) =>
    new LocationPrivacyModel(new PageLife(close), {
      source: 'publish',
      position: gcj02(1, 118),
      showLocation: true,
      ...props,
    })
  // Gives undefined when the page was not closed, which is how the tests see that a place was
  // refused. This relies on the mock being reset before each test.
  const confirmed = (model: LocationPrivacyModel) => {
    model.confirmPlace()
    return close.mock.lastCall?.[0]
  }
  beforeEach(async () => {
    await openPreferences(memoryStorage())
    vi.useFakeTimers()
    close.mockReset()
    server.searched = []
  })
  afterEach(() => void vi.useRealTimers())

  test('is the one under the pin, whatever answers come late', async () => {
    const model = open()
    model.pick(gcj02(2, 118))
    server.addresses.get(2)?.({ formattedAddress: '演武大桥', adCode: '350203' })
    // The answer for the first place comes after the pin has moved to latitude 2, so 白城 must not
    // replace 演武大桥.
    server.addresses.get(1)?.({ address: '白城' })
    await vi.advanceTimersByTimeAsync(0)
    expect(model.addressLine).toBe('演武大桥')
    model.setShowLocation(false)
    expect(confirmed(model)).toMatchObject({
      position: { lat: 2 },
      address: '演武大桥',
      adCode: '350203',
      showLocation: false,
    })
  })

  test('goes by its coordinates when the server is away', async () => {
    const model = open()
    server.addresses.get(1)?.(new Error('offline'))
    await vi.advanceTimersByTimeAsync(0)
    // The pin is at GCJ-02 1, 118; the line shows it converted to WGS84, longitude first, hence
    // the slightly smaller numbers.
    expect(model.addressLine).toBe('经度:117.99632, 纬度:0.99939 WGS84')
    expect(confirmed(model)).toMatchObject({ address: undefined, showLocation: true })
  })

  test('is found by name: one question for a burst of typing, none once the search is closed', async () => {
    const model = open()
    // Three changes come without any time between them, so after the pause only the last text is
    // asked for.
    for (const text of ['白', '白城', '白城沙滩']) model.search.onSearchTextChanged(text)
    await vi.advanceTimersByTimeAsync(500)
    expect(server.searched).toEqual(['白城沙滩'])
    model.chooseResult(model.search.found.value![0]!)
    // Choosing a result also closes the search, which empties both its list and its text.
    expect([model.search.found.value, model.search.text]).toEqual([undefined, undefined])
    server.addresses.get(3)?.({ province: '福建省', address: '别处' })
    await vi.advanceTimersByTimeAsync(0)
    // The late address only fills gaps: the province comes from it, while city and street stay
    // those of the chosen result, not 别处.
    expect(confirmed(model)).toMatchObject({ province: '福建省', city: '厦门市', address: '环岛南路' })

    model.search.onSearchTextChanged('鼓浪屿')
    model.search.close()
    await vi.advanceTimersByTimeAsync(500)
    // The one question is the earlier 白城沙滩; closing within the pause kept 鼓浪屿 from being sent.
    expect(server.searched).toHaveLength(1)
  })

  test.each([{ isIpLocation: true }, { isIpLocation: false, accuracy: 3000 }])(
    'is never a guess, which only helps to look for it',
    async guess => {
      located.fix = { gcj02: gcj02(4, 118), ...guess }
      const model = open({ position: undefined })
      await vi.advanceTimersByTimeAsync(0)
      // A fix by network address, or one with an accuracy of 3000, moves the view only: there is
      // no position, and confirming does nothing.
      expect([model.view, model.addressLine, confirmed(model)]).toEqual([
        gcj02(4, 118),
        '请选择位置',
        undefined,
      ])
      // The search works without a chosen position.
      model.search.onSearchTextChanged('白城')
      await vi.advanceTimersByTimeAsync(500)
      expect(server.searched).toEqual(['白城'])
      model.pick(gcj02(5, 118))
      await model.locate()
      // Locating with a mere guess leaves the picked pin where it is.
      expect(model.position).toEqual(gcj02(5, 118))

      located.fix = { gcj02: gcj02(6, 118), isIpLocation: false }
      await model.locate()
      // Kept to compare identity: the second locate gives equal coordinates but has to set a new
      // object.
      const first = model.view
      await model.locate()
      expect(model.view).toEqual(gcj02(6, 118))
      // The map goes there once more.
      expect(model.view).not.toBe(first)
      located.fix = undefined
    },
  )

  test('is where the user is now only if the fish was caught just now, or if he says so', async () => {
    located.fix = { gcj02: gcj02(4, 118), isIpLocation: false }
    const minute = 60_000
    // Caught 5 minutes ago, the fish gets the user's position; at 500 minutes, over eight hours,
    // the place stays open until locate is called.
    const places = [5 * minute, 500 * minute].map(ago =>
      open({ position: undefined, time: Date.now() - ago }),
    )
    await vi.advanceTimersByTimeAsync(0)
    expect(places.map(({ position }) => position?.lat)).toEqual([4, undefined])
    await places[1]!.locate()
    expect(places[1]!.position).toEqual(gcj02(4, 118))
    located.fix = undefined
  })

  test('cannot be confirmed before there is one', async () => {
    const model = open({ position: undefined })
    await vi.advanceTimersByTimeAsync(0)
    expect(model.addressLine).toBe('请选择位置')
    expect(confirmed(model)).toBeUndefined()
  })
})
