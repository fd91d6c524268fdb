type Listener = (news: never) => void

const listeners = new Map<string, Listener>()

/** One for all subjects, so that news arrive in the order in which they were told. */
const channel = new BroadcastChannel('ostrelle')
channel.onmessage = ({ data: [subject, news] }) => listeners.get(subject)?.(news as never)

/** Windows of the app in the same browser tell one another what they have stored. */
export function otherWindows<T>(subject: string, listen: (news: T) => void): (news: T) => void {
  listeners.set(subject, listen)
  return news => channel.postMessage([subject, news])
}
