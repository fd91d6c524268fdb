import { type ComponentType, useContext, useEffect, useState } from 'react'
import { PageHeaderBar } from '../common/controls/PageHeaderBar'
import { FaultBoundary } from '../common/loading/FaultBoundary'
import { drawingFailedText, FailedView, LoadingView } from '../common/loading/waitingViews'
import { PageScreenContext } from '../common/PageLife'
import { focusOn } from '../common/popups/focus'
import { FileGone } from '../net/importWhole'
import { reloadApp } from '../store/carriedOver'
import type { PageHandle } from './page'

/** Milliseconds; where the start itself opens a page that is missing, the app must not load itself again and again. */
const soonAgain = 10_000

interface Props {
  handle: PageHandle<never, unknown>
  props: object
  /** A tab of the main screen has no way back. */
  inTab?: boolean
}

/** A page, or what stands in its place while its script is on the way. */
export function PageContent({ handle, props, inTab = false }: Props) {
  const [state, setState] = useState<'ready' | 'loading' | 'failed'>(handle.component ? 'ready' : 'loading')
  useEffect(() => {
    if (state !== 'loading') return
    let current = true
    handle.load().then(
      () => current && setState('ready'),
      error => {
        if (!current) return
        setState('failed')
        if (error instanceof FileGone && performance.now() > soonAgain) reloadApp()
      },
    )
    return () => {
      current = false
    }
  }, [handle, state])

  const Component = handle.component as ComponentType<object> | undefined
  const isDrawn = Component !== undefined
  const screen = useContext(PageScreenContext)
  useEffect(() => {
    const page = screen.current
    if (!isDrawn || !page || page.contains(document.activeElement)) return
    const heading = page.querySelector('h1')
    if (heading) focusOn(heading)
  }, [isDrawn, screen])

  if (Component) {
    return (
      <FaultBoundary
        fallback={again => (
          <>
            <PageHeaderBar title="" showBack={!inTab} />
            <FailedView message={drawingFailedText} retry={again} />
          </>
        )}
      >
        <Component {...props} />
      </FaultBoundary>
    )
  }
  return (
    <>
      {!inTab && <PageHeaderBar title="" />}
      {state === 'failed' ? <FailedView retry={() => setState('loading')} /> : <LoadingView />}
    </>
  )
}
