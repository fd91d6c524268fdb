import { type ComponentType, useEffect, useState } from 'react'
import { FailedView, LoadingView } from '../common/loading/loadStateViews'
import type { PageHandle } from './page'

/** A page, or what stands in its place while its script is on the way. */
export function PageContent({ handle, props }: { handle: PageHandle<never, unknown>; props: object }) {
  const [state, setState] = useState<'ready' | 'loading' | 'failed'>(handle.component ? 'ready' : 'loading')
  useEffect(() => {
    if (state !== 'loading') return
    let current = true
    handle.load().then(
      () => current && setState('ready'),
      () => current && setState('failed'),
    )
    return () => {
      current = false
    }
  }, [handle, state])

  const Component = handle.component as ComponentType<object> | undefined
  if (Component) return <Component {...props} />
  return state === 'failed' ? <FailedView retry={() => setState('loading')} /> : <LoadingView />
}
