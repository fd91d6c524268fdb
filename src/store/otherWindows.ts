/** Windows of the app in the same browser tell one another what they have stored. */
export function otherWindows<T>(subject: string, listen: (news: T) => void): (news: T) => void {
  const channel = new BroadcastChannel(`ostrelle ${subject}`)
  channel.onmessage = ({ data }) => listen(data)
  return news => channel.postMessage(news)
}
