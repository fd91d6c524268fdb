/*
 * Starts the app and chooses what fills the window: the pages, a failure view with a retry, or a
 * notice that another window has the app. The opening picture and the popups are mounted beside
 * whichever of these is shown.
 */
import { useCallback, useEffect, useState } from 'react'
import { FailedView } from '../common/loading/waitingViews'
import { PopupHost } from '../common/popups/PopupHost'
import { PageStack } from '../navigation/PageStack'
import { logError } from '../platform/log'
import { isBesideApp } from '../platform/oneWindow'
import { OpeningPicture } from './OpeningPicture'
import { OtherWindowView } from './OtherWindowView'
import { startApp } from './start'

export function App() {
  const [state, setState] = useState<'starting' | 'ready' | 'failed' | 'elsewhere'>('starting')
  const start = useCallback(() => {
    // Checked before `startApp`, so a window beside the app never starts it a second time.
    if (isBesideApp()) return setState('elsewhere')
    setState('starting')
    startApp().then(
      () => setState('ready'),
      error => {
        logError('启动失败', error)
        setState('failed')
      },
    )
  }, [])
  useEffect(start, [start])

  // A retry passes through here too, as `start` sets this state again.
  if (state === 'starting') return null
  return (
    <>
      {state === 'elsewhere' ? (
        <OtherWindowView />
      ) : state === 'failed' ? (
        <FailedView message="无法读取手机上的数据，请检查存储空间后重试" retry={start} />
      ) : (
        <PageStack />
      )}
      <OpeningPicture />
      <PopupHost />
    </>
  )
}
