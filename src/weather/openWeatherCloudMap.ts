import type { PageLife } from '../common/PageLife'
import { requireSignIn } from '../navigation/requireSignIn'
import { reportRetentionEvent } from '../net/usageLog'
import { deployment } from '../platform/deployment'
import { session } from '../store/session'
import { openWebView } from '../web/pages'

/** Opens "气象云图" for a signed-in user. The page asks the app itself for what it needs to know. */
export async function openWeatherCloudMap(life: PageLife) {
  if (!session.signedIn) {
    reportRetentionEvent('toolbox_require_login_weatherCloudMap', '工具箱功能需登录:气象云图')
    const signedIn = await requireSignIn({ quiet: true })
    if (!signedIn || !life.open) return
  }
  const address = new URL(deployment.cloudMapAddress)
  // Says that the page stands inside the app.
  address.searchParams.set('velmar', 'true')
  openWebView('气象云图', address.href, { showAppBar: false })
}
