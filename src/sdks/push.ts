import { anyRecord, jsonText, type LooseRecord } from '../base/readers'
import { ApiException, networkFailure } from '../net/errors'
import { deployment } from '../platform/deployment'
import { fetchByBrowser } from '../platform/phoneNetwork'
import { serverCode } from '../shared/serverCode'

/** Messages from outside, which come without being asked for. */
interface PushService {
  /** Once after the agreement. Gives the id by which the service knows this phone, if it has one. */
  register(): Promise<string | undefined>
  /** Hands over each message for this login until the line ends. */
  receive(token: string, deliver: (message: LooseRecord) => void, signal: AbortSignal): Promise<void>
}

const readMessage = jsonText(anyRecord)

/** Seconds between two signs of life, which the server is asked for: each wakes the phone's radio. */
const pulse = 240
const longestSilence = (pulse + 60) * 1000

/** No push kit runs in a browser: our own server sends the messages, a line of JSON each, in one long answer. */
export const pushService: PushService = {
  register: async () => undefined,
  async receive(token, deliver, signal) {
    if (!deployment.ownServer) throw new ApiException('没有推送服务', serverCode.gone)
    const silence = new AbortController()
    const life = AbortSignal.any([signal, silence.signal])
    let timer = setTimeout(() => silence.abort(), longestSilence)
    try {
      const request = { headers: { 'X-Token': token }, cache: 'no-store', signal: life } as const
      const address = `${deployment.webHost}/push?pulse=${pulse}`
      const { ok, status, body } = await fetchByBrowser(address, request)
      if (!ok || !body) throw new ApiException('推送服务拒绝连接', status)
      const reader = body.pipeThrough(new TextDecoderStream()).getReader()
      for (let rest = ''; ; ) {
        const { done, value } = await reader.read()
        if (done) return
        clearTimeout(timer)
        timer = setTimeout(() => silence.abort(), longestSilence)
        const lines = (rest + value).split('\n')
        rest = lines.pop() ?? ''
        for (const line of lines) if (line) deliver(readMessage(line) ?? {})
      }
    } catch (error) {
      throw error instanceof ApiException ? error : networkFailure()
    } finally {
      clearTimeout(timer)
    }
  },
}
