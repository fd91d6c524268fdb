import type { buildSettings } from '../shared/buildSettings'

const env = (import.meta.env ?? {}) as Partial<Record<(typeof buildSettings)[number], string>>

/** Where the app was loaded from; our own server serves both on one port. */
const origin = globalThis.location?.origin ?? 'http://localhost:8080'

/** What differs between deployments; each can be set when the app is built. */
export const deployment = {
  apiBaseUrl: env.VITE_API_BASE_URL ?? `${origin}/api`,
  /** Whether the server is the one of this project. The maker's knows neither its message line nor its fields. */
  ownServer: env.VITE_SERVER !== 'maker',
  /** Legal documents and other pages of the maker. */
  webHost: env.VITE_WEB_HOST ?? origin,
  cloudMapAddress: env.VITE_CLOUD_MAP ?? `${env.VITE_WEB_HOST ?? origin}/cloud-map/`,
  /** Uploaded pictures; the server names them by their path alone. */
  imageHost: env.VITE_IMAGE_HOST ?? origin,
  /** Where a fishing ground's owner tells the maker that it is his. */
  claimAddress: env.VITE_CLAIM_ADDRESS ?? `${env.VITE_WEB_HOST ?? origin}/claim/`,
  contactMail: env.VITE_CONTACT_MAIL ?? 'hello@ostrelle.example',
  /** The site's number in the state's register; empty until there is one. */
  filingNumber: env.VITE_FILING_NUMBER ?? '',
  /** Part of the older request signature. */
  apiSecret: env.VITE_API_SECRET ?? '',
  /** By which name the map apps know who hands them a destination. */
  mapAppSource: env.VITE_MAP_APP_SOURCE ?? 'vorne_map',
  wechatAppId: env.VITE_WECHAT_APP_ID ?? 'wx0000000000000000',
  captchaId: env.VITE_CAPTCHA_ID ?? '',
}

/** What a call carries beyond the documented fields. */
export const forOwnServer = <T extends object>(fields: T): Partial<T> => (deployment.ownServer ? fields : {})
