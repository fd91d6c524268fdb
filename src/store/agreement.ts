import { preferences } from './preferences'

/** Until the user has agreed, nothing leaves the phone. There is no way back but removing the app. */
export const isPrivacyAgreed = () => preferences.privacyAgreed.get()

export const savePrivacyAgreed = () => preferences.privacyAgreed.set(true)
