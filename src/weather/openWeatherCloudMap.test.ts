/*
 * Runs openWeatherCloudMap against a faked session, login, usage log and web view, which share one
 * object that the test changes between calls. The order matters, as addresses and events add up
 * from call to call.
 */
import { expect, test, vi } from 'vitest'
import { PageLife } from '../common/PageLife'
import { openWeatherCloudMap } from './openWeatherCloudMap'

/**
 * vi.mock is lifted above ordinary constants, so what its factories use must be hoisted too.
 */
const phone = vi.hoisted(() => ({
  session: { signedIn: false, token: 'secret' },
  signsIn: false,
  opened: [] as string[],
  events: [] as string[],
}))
vi.mock('../store/session', () => phone)
vi.mock('../navigation/requireSignIn', () => ({ requireSignIn: async () => phone.signsIn }))
vi.mock('../net/usageLog', () => ({ reportRetentionEvent: (action: string) => phone.events.push(action) }))
vi.mock('../web/pages', () => ({ openWebView: (_: string, address: string) => phone.opened.push(address) }))

test('the cloud map opens after the login, while its caller is still there, and never with the token', async () => {
  const toolbox = new PageLife()
  await openWeatherCloudMap(toolbox)
  expect(phone.opened).toEqual([])

  phone.signsIn = true
  await openWeatherCloudMap(toolbox)
  expect(phone.opened).toEqual(['http://localhost:8080/cloud-map/?velmar=true'])
  // The event is reported before the login is tried, so the refused attempt counts too.
  expect(phone.events).toEqual(Array(2).fill('toolbox_require_login_weatherCloudMap'))

  toolbox.end()
  await openWeatherCloudMap(toolbox)
  phone.session.signedIn = true
  await openWeatherCloudMap(new PageLife())
  expect(phone.opened).toHaveLength(2)
  expect(phone.events).toHaveLength(3)
})
