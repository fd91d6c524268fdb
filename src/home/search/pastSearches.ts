import { listOf, text } from '../../base/readers'
import { OwnPreference } from '../../store/ownPreference'

/** What the user has searched for, the latest first. */
export const pastSearches = new OwnPreference('mapSearchHitory', listOf(text), [])
