import { useEffect } from 'react'
import { usePageLife } from '../common/PageLife'
import { preloadHomeMap } from '../home/pages'
import { goTo, pageStack } from '../navigation/stack'
import { loadKeyOpener } from '../net/signKey'
import { reportRetentionEvent } from '../net/usageLog'
import { isPrivacyAgreed } from '../store/agreement'
import { enterMain } from './entrance'
import { prepare } from './prepare'

/** Lies behind the opening picture, and opens the first page: the agreement or the main screen. */
export function StartPage() {
  const life = usePageLife()
  useEffect(() => {
    const agreed = isPrivacyAgreed()
    void (agreed ? prepare() : prepareAgreement()).then(() => {
      if (!life.open) return
      if (!agreed) return goTo('/privacy')
      reportRetentionEvent('splash_init_complete', '启动初始化完成')
      enterMain()
    })
  }, [life])
  return null
}

/** Loads what the map and the first calls need while a new user reads the agreement. */
async function prepareAgreement() {
  // A script that does not come is asked for again by its page.
  await pageStack.preload('/privacy').catch(() => undefined)
  preloadHomeMap()
  loadKeyOpener().catch(() => undefined)
}
