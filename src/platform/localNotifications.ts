import { Capacitor } from '@capacitor/core'

const load = () => import('@capacitor/local-notifications')

/** As the system's settings list it, where the user can quieten it. */
const channel = {
  id: 'getui_push_channel',
  name: '个推推送',
  description: '个推透传消息通知',
  importance: 4,
  vibration: true,
} as const

let prepared: Promise<unknown> | undefined

async function prepare() {
  const { LocalNotifications } = await load()
  if (Capacitor.isNativePlatform()) await LocalNotifications.createChannel(channel)
  // A phone brings the app to the front by itself.
  else await LocalNotifications.addListener('localNotificationActionPerformed', () => window.focus())
}

/** Whether the user allows notifications, or can still be asked. A browser without any refuses for good. */
export async function notificationPermission(): Promise<'granted' | 'denied' | 'prompt'> {
  const { LocalNotifications } = await load()
  const { display } = await LocalNotifications.checkPermissions().catch(() => ({ display: 'denied' }))
  return display === 'granted' || display === 'denied' ? display : 'prompt'
}

/** Shows the system's own question. */
export async function requestNotifications(): Promise<boolean> {
  const { LocalNotifications } = await load()
  return (await LocalNotifications.requestPermissions()).display === 'granted'
}

let lastId = 0

/** Two notifications never share a number, else the second would take the place of the first. */
function nextId(): number {
  lastId = Math.max(lastId + 1, Math.trunc(Date.now() / 1000))
  return lastId
}

export async function showNotification({ title, body }: { title: string; body: string }) {
  prepared ??= prepare()
  await prepared
  const { LocalNotifications } = await load()
  await LocalNotifications.schedule({
    notifications: [
      {
        id: nextId(),
        title,
        body,
        channelId: channel.id,
        autoCancel: true,
        // Else Android 14 opens its page for alarms instead.
        isExactNotification: false,
      },
    ],
  })
}
