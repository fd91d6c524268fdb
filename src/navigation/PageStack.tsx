import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { PageLifeProvider, PageScreenContext } from '../common/PageLife'
import { doubleTapTime } from '../common/popups/doubleTap'
import { rememberFocus } from '../common/popups/focus'
import { useBackKey } from '../common/popups/useBackKey'
import { PageContent } from './PageContent'
import styles from './PageStack.module.css'
import { pageStack, type ShownPage } from './stack'

export const PageStack = observer(() => {
  useBackKey(true, () => pageStack.back())
  const top = pageStack.top
  return (
    <div className={styles.stack}>
      {pageStack.pages.map((page, index) => (
        <PageLayer key={page.key} page={page} first={index === 0} covered={page !== top && !page.leaving} />
      ))}
    </div>
  )
})

/**
 * A covered page is hidden only after the page above has slid over it. When it is uncovered, it takes no taps at first:
 * a second tap on "返回" must not press what is there.
 */
const PageLayer = observer(
  ({ page, first, covered }: { page: ShownPage; first: boolean; covered: boolean }) => {
    const [arrived, setArrived] = useState(first)
    const [hidden, setHidden] = useState(covered)
    const screen = useRef<HTMLElement>(null)
    useEffect(() => {
      const timer = setTimeout(() => setHidden(covered), covered ? 300 : doubleTapTime)
      return () => clearTimeout(timer)
    }, [covered])
    // Before the browser takes it away from what is covered.
    useLayoutEffect(() => (covered ? rememberFocus() : undefined), [covered])

    const motion = page.leaving ? styles.leaving : !arrived ? styles.entering : ''
    const cover = !hidden ? '' : covered ? styles.covered : styles.uncovered
    return (
      <section
        ref={screen}
        className={`${styles.page} ${motion} ${cover}`}
        inert={covered || page.leaving}
        onAnimationEnd={event => {
          if (event.target !== event.currentTarget) return
          if (page.leaving) pageStack.remove(page.key)
          else setArrived(true)
        }}
      >
        <PageScreenContext value={screen}>
          <PageLifeProvider value={page.life}>
            <PageContent handle={page.handle} props={page.props} />
          </PageLifeProvider>
        </PageScreenContext>
      </section>
    )
  },
)
