import { CircleAlert, RotateCw } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { HeaderAction, PageHeaderBar } from '../common/controls/PageHeaderBar'
import { usePageLife, usePageModel } from '../common/PageLife'
import { foreignPagesOpenOutside } from './foreignPages'
import { listenToFrame } from './frameMessages'
import { InAppWebModel } from './InAppWebModel'
import styles from './InAppWebPage.module.css'

interface Props {
  title: string
  address: string
  showAppBar: boolean
}

/**
 * What a page may do, ours too, as it can lead to a foreign one: not take the app's place, and open no window
 * or other app by itself.
 */
const pageMay = 'allow-scripts allow-same-origin allow-forms allow-modals allow-downloads'

export const InAppWebPage = observer(({ title, address, showAppBar }: Props) => {
  const life = usePageLife()
  const model = usePageModel(life => new InAppWebModel(life, address))
  const frame = useRef<HTMLIFrameElement>(null)
  useEffect(
    () =>
      listenToFrame(() => frame.current?.contentWindow, { close: () => life.close(), opened: model.opened }),
    [life, model],
  )
  const failed = model.status === 'failed'
  return (
    <div className={styles.page}>
      {/* Without the app's bar, the page itself has a button that leads back; not so when it failed to load. */}
      {(showAppBar || failed) && (
        <PageHeaderBar
          title={title}
          actions={
            <HeaderAction label="刷新" onClick={model.reload}>
              <RotateCw />
            </HeaderAction>
          }
        />
      )}
      <main className={styles.body}>
        {(model.status === 'asking' || model.status === 'loading') && <span className={styles.progress} />}
        {(model.status === 'loading' || model.status === 'shown') && (
          <iframe
            key={model.attempt}
            ref={frame}
            className={styles.frame}
            src={model.address}
            title={title}
            // Tells the page to hand such links over.
            name={foreignPagesOpenOutside ? 'foreign pages open outside' : undefined}
            sandbox={pageMay}
            onLoad={model.loaded}
          />
        )}
        {failed && <LoadError message={model.message} retry={model.reload} />}
      </main>
    </div>
  )
})

function LoadError({ message, retry }: { message?: string; retry: () => void }) {
  return (
    <div className={styles.error} role="alert">
      <CircleAlert className={styles.errorSign} strokeWidth={1.5} />
      <h2>页面加载失败</h2>
      <p>{message}</p>
      <button type="button" onClick={retry}>
        <RotateCw />
        重试
      </button>
    </div>
  )
}
