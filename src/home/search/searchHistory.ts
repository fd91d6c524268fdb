import { listOf, text } from '../../base/readers'
import { OwnPreference } from '../../store/ownPreference'

/** What the user has searched for, the latest first. */
export const searchHistory = new OwnPreference('mapSearchHitory', listOf(text), [])
