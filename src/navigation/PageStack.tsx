import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { holdBackKey } from '../platform/backKey'
import { PageContent } from './PageContent'
import { PageLifeProvider } from './PageLife'
import styles from './PageStack.module.css'
import { pageStack, type ShownPage } from './stack'

export const PageStack = observer(() => {
  useEffect(() => holdBackKey(() => pageStack.back()), [])
  const top = pageStack.top
  return (
    <div className={styles.stack}>
      {pageStack.pages.map((page, index) => (
        <PageLayer key={page.key} page={page} first={index === 0} covered={page !== top && !page.leaving} />
      ))}
    </div>
  )
})

/** A covered page disappears only after the page above has slid over it. */
const PageLayer = observer(
  ({ page, first, covered }: { page: ShownPage; first: boolean; covered: boolean }) => {
    const [arrived, setArrived] = useState(first)
    const [hidden, setHidden] = useState(covered)
    useEffect(() => {
      if (!covered) return setHidden(false)
      const timer = setTimeout(() => setHidden(true), 300)
      return () => clearTimeout(timer)
    }, [covered])

    const motion = page.leaving ? styles.leaving : !arrived ? styles.entering : ''
    return (
      <section
        className={`${styles.page} ${motion} ${covered && hidden ? styles.covered : ''}`}
        inert={covered || page.leaving}
        onAnimationEnd={event => {
          if (event.target !== event.currentTarget) return
          if (page.leaving) pageStack.remove(page.key)
          else setArrived(true)
        }}
      >
        <PageLifeProvider value={page.life}>
          <PageContent handle={page.handle} props={page.props} />
        </PageLifeProvider>
      </section>
    )
  },
)
