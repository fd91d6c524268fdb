import { anyRecord, yesNo } from '../../base/readers'
import { preference } from '../../store/preferences'
import { recordOwner } from '../../store/recordOwner'

/** Whether each user of this phone has shown his last place, by the owner of his records. */
const lastChoices = preference('shown_places', anyRecord, {})

/** Missing where he has not chosen on this phone yet. */
export const lastChoice = () => yesNo(lastChoices.get()[recordOwner()])

export const noteChoice = (isShown: boolean) =>
  void lastChoices.set({ ...lastChoices.get(), [recordOwner()]: isShown })
