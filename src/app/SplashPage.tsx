import { useEffect } from 'react'
import { SplashView } from '../common/art/SplashView'
import { preloadHomeMap } from '../home/pages'
import { usePageLife } from '../navigation/PageLife'
import { goTo, pageStack } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { isPrivacyAgreed } from '../store/agreement'
import { enterMain } from './entrance'
import { prepare } from './prepare'

/** How long the picture stands at least. */
const splashTime = 600

export function SplashPage() {
  const life = usePageLife()
  useEffect(() => {
    const shown = new Promise(resolve => life.after(splashTime, () => resolve(undefined)))
    const agreed = isPrivacyAgreed()
    void Promise.all([shown, agreed ? prepare() : prepareAgreement()]).then(() => {
      if (!life.open) return
      if (!agreed) return goTo('/privacy')
      reportRetentionEvent('splash_init_complete', '启动初始化完成')
      enterMain()
    })
  }, [life])
  return <SplashView />
}

/** While a new user reads, the map's script comes along. */
async function prepareAgreement() {
  // A script that does not come is asked for again by its page.
  await pageStack.preload('/privacy').catch(() => undefined)
  preloadHomeMap()
}
