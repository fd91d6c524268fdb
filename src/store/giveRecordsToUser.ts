import { reaction } from 'mobx'
import { beGuest, handRecordsTo } from './recordOwner'
import { session } from './session'

/** From now on the records on this phone follow each sign-in and its end. */
export const giveRecordsToUser = () =>
  reaction(
    () => (session.signedIn ? session.user?.id : 'guest'),
    id => {
      if (id === 'guest') beGuest()
      else if (id) handRecordsTo(id)
    },
    { fireImmediately: true },
  )
