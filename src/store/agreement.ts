import { deployment } from '../platform/deployment'
import { preferences } from './preferences'

/**
 * That of our own policy, as it stands in "map_privacy.html". A new one asks everybody anew: it goes along with changes
 * in what is collected, kept or handed on.
 */
export const policyDate = '2027-01-02'

/** Until the user has agreed, nothing leaves the phone. There is no way back but removing the app. */
export const isPrivacyAgreed = () => preferences.privacyAgreed.get()

/** Whether the policy has changed since he agreed. */
export const isPolicyNew = () =>
  isPrivacyAgreed() && deployment.ownServer && preferences.acceptedPolicy.get() < policyDate

export async function savePrivacyAgreed() {
  await preferences.acceptedPolicy.set(policyDate)
  await preferences.privacyAgreed.set(true)
}
