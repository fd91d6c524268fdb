import { deployment } from '../platform/deployment'
import { preferences } from '../store/preferences'
import { appChannel, appVersion } from './appInfo'

export const appUid = '__VORNE_0000001'

/** What every call tells about the app, the phone and the login. */
export async function commonHeaders(token: string): Promise<Record<string, string>> {
  const { version } = await appVersion()
  return {
    'X-Token': token,
    'X-cid': preferences.pushClientId.get() ?? '',
    'X-version': version,
    // A header takes no Chinese, and some makers' names are.
    'X-channel': encodeURIComponent(await appChannel()),
    'X-app': deployment.wechatAppId,
    'uni-app': appUid,
    'X-hasPush': preferences.hasPushPermission.get() ? '1' : '0',
    'X-platform': 'android',
  }
}
