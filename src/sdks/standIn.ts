import { anyRecord, type LooseRecord, oneOf, optional, record, text, yesNo } from '../base/readers'
import { ApiException } from '../net/errors'
import { fetchReply } from '../net/fetchReply'
import { deployment } from '../platform/deployment'
import { serverCode } from '../shared/serverCode'
import { preference } from '../store/preferences'

/** The phone that a browser plays: one with photos, without SIM card and WeChat, unless this says otherwise. */
export const simulatedPhone = preference(
  'simulated_phone',
  record({ number: optional(text), wechat: optional(text), photos: optional(oneOf('denied', 'none')) }),
  {},
)

const playedPhone = preference('played_phone', yesNo, false)

/** Whether the server plays a phone in this browser. Known before a tap, as browsers open choosers only within one. */
export const isPhonePlayed = () => playedPhone.get()

/** Without an answer the last one holds. */
export async function learnIfPhoneIsPlayed() {
  const answer = await askStandIn('phone').catch(() => undefined)
  const isPlayed = answer?.isPlayed === true
  if (answer && isPlayed !== isPhonePlayed()) await playedPhone.set(isPlayed)
}

/** Asks our own server to play an outside service. */
export async function askStandIn(service: string, question?: LooseRecord): Promise<LooseRecord> {
  if (!deployment.ownServer) throw new ApiException('服务暂时不可用，请稍后重试', serverCode.gone)
  const asked = question && {
    body: JSON.stringify(question),
    headers: { 'content-type': 'application/json' },
  }
  const { status, body } = await fetchReply(`${deployment.webHost}/stand-in/${service}`, {
    method: question ? 'POST' : 'GET',
    ...asked,
  })
  const answer = anyRecord(body) ?? {}
  if (status !== 200) throw new ApiException(text(answer.msg) ?? '服务暂时不可用，请稍后重试', status)
  return answer
}
