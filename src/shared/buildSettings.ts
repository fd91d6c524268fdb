/** All that can be set when the app is built. Nothing else gets into its scripts, where everybody could read it. */
export const buildSettings = [
  'VITE_API_BASE_URL',
  'VITE_API_SECRET',
  'VITE_CAPTCHA_ID',
  'VITE_CLAIM_ADDRESS',
  'VITE_CLOUD_MAP',
  'VITE_CONTACT_MAIL',
  'VITE_FILING_NUMBER',
  'VITE_IMAGE_HOST',
  'VITE_MAP_APP_SOURCE',
  'VITE_SERVER',
  'VITE_WEB_HOST',
  'VITE_WECHAT_APP_ID',
] as const
