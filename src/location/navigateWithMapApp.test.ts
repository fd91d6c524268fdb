/*
 * Runs navigateWithMapApp with the real list of map apps and the real toast, while the action
 * sheet, the platform check and the opening of addresses are replaced. The replacements read and
 * write one shared phone object: a test sets what is chosen and installed, navigate presses the
 * entry with that label, and the addresses that were tried gather in opened. The tests then parse
 * those addresses, so they check what a map app would read after decoding.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { gcj02, isValidPosition } from '../base/coordinates'
import { popups } from '../common/popups/toast'
import { mapApps } from './mapApps'
import { navigateWithMapApp } from './navigateWithMapApp'

/**
 * Vitest moves vi.mock calls above the imports, so the state their factories use has to be hoisted
 * too.
 */
const phone = vi.hoisted(() => ({
  isNative: true,
  chosen: '',
  installed: '',
  opened: [] as string[],
}))
vi.mock('@capacitor/core', () => ({ Capacitor: { isNativePlatform: () => phone.isNative } }))
vi.mock('../common/popups/dialogs', () => ({
  showActionSheet: async (items: { label: string; onPressed: () => void }[]) =>
    items.find(item => item.label === phone.chosen)?.onPressed(),
}))
vi.mock('../platform/outsideApps', () => ({
  launchExternalUrl: async (address: string) => {
    phone.opened.push(address)
    // Every string starts with '', so by default each address opens at the first try; 'other:'
    // matches none of them and makes every try fail.
    return address.startsWith(phone.installed)
  },
}))

const navigate = async (app: string, name = '1号|A&B 码头', position = gcj02(24.5, 118)) => {
  phone.chosen = app
  await navigateWithMapApp(name, position)
  // The sheet's callback starts the route without handing back its promise, so the address may
  // come after navigateWithMapApp has returned. An unknown label or an invalid position opens
  // nothing, and waiting there would only time out.
  if (mapApps.some(each => each.name === app) && isValidPosition(position))
    await vi.waitFor(() => expect(phone.opened).not.toEqual([]))
  return phone.opened.map(address => new URL(address).searchParams)
}

describe('the way to a place', () => {
  beforeEach(() => {
    phone.isNative = true
    phone.installed = ''
    phone.opened = []
    popups.hideToast()
  })

  test('reaches each map app with the whole name and a decimal point in every number', async () => {
    const [amap] = await navigate('高德地图')
    expect([amap?.get('dname'), amap?.get('dlat'), amap?.get('dlon')]).toEqual([
      '1号|A&B 码头',
      '24.5',
      '118.0',
    ])
    // Emptied before the next app, or the wait in navigate would pass at once and the first entry
    // would still be the former app's address.
    phone.opened = []
    const [baidu] = await navigate('百度地图')
    expect(baidu?.get('destination')).toBe('latlng:24.5,118.0|name:1号|A&B 码头')
    phone.opened = []
    const [tencent] = await navigate('腾讯地图')
    expect(tencent?.get('coord')).toBe('24.5,118.0')
  })

  test('goes by the web pages of the map apps in a browser', async () => {
    phone.isNative = false
    for (const app of ['高德地图', '百度地图', '腾讯地图']) await navigate(app)
    const [amap, baidu, tencent] = phone.opened.map(address => new URL(address))
    expect(amap?.searchParams.get('to')).toBe('118.0,24.5,1号|A&B 码头')
    expect(baidu?.searchParams.get('location')).toBe('24.5,118.0')
    expect(tencent?.searchParams.get('tocoord')).toBe('24.5,118.0')
  })

  test('calls a place without a name "目的地"', async () => {
    expect((await navigate('高德地图', '  '))[0]?.get('dname')).toBe('目的地')
  })

  test('tries the second address of an app before it says that the app is missing', async () => {
    phone.installed = 'other:'
    await navigate('百度地图')
    // The toast follows only after both Baidu addresses, the route and then the marker, have
    // failed, so each is waited for.
    await vi.waitFor(() => expect(phone.opened).toHaveLength(2))
    await vi.waitFor(() => expect(popups.toast?.text).toBe('检查app是否安装'))
  })

  test('opens nothing without a choice, and refuses a place that is not on earth', async () => {
    expect(await navigate('取消')).toEqual([])
    expect(popups.toast).toBeUndefined()
    expect(await navigate('高德地图', '', gcj02(90.000001, 0))).toEqual([])
    expect(popups.toast?.text).toBe('位置信息不可用，无法导航')
    // The limits themselves belong to the earth: latitude 90 with longitude -180 opens, while
    // 90.000001 is refused.
    expect(await navigate('高德地图', '', gcj02(90, -180))).toHaveLength(1)
  })
})
