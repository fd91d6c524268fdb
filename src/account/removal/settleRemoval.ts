import { when } from 'mobx'
import { apiGet } from '../../net/api'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { whileWanted } from '../../net/sendInTurn'
import { session } from '../../store/session'
import { removalAsked, removing } from './forgetAccount'

/**
 * For a service. The answer to a removal was lost, so this phone asks anything with the same login: an account that is
 * gone gets no answer. Else the phone would forget all that it has when another one removes the account one day.
 */
export async function settleRemoval(signal: AbortSignal) {
  await when(() => session.signedIn && removalAsked(session.userId).get() && !removing.busy, { signal })
  const { userId } = session
  const isHere = () => session.signedIn && session.userId === userId
  await whileWanted(isHere, signal, life =>
    keepTrying(() => apiGet('/v2/users/center', {}, { signal: life }), mayPass, life),
  )
  if (!removing.busy) await removalAsked(userId).remove()
}
