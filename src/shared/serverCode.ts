/** Of the codes that answers bear, those that mean more than a text for the user. */
export const serverCode = {
  success: 100,
  signatureRefused: 303,
  loginNeeded: 401,
  loginExpired: 403,
  gone: 404,
  tooSlow: 408,
  /** It doesn't have the photos that the call names. Only our own server says so. */
  photosMissing: 424,
  /** The photo may show a fish that is dangerous to take home; the text says why. Only our own server says so. */
  dangerousFish: 451,
  tooOften: 429,
  /** Its user or the operator has ended this login: somebody else may hold the phone. Only our own server says so. */
  signedOut: 440,
  failed: 500,
} as const
