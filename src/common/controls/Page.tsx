import { PullToRefresh } from 'antd-mobile'
import type { ReactNode } from 'react'
import { ChinaClockNote } from './ChinaClockNote'
import styles from './Page.module.css'
import { PageHeaderBar, type PageHeaderProps } from './PageHeaderBar'

export interface PageProps extends PageHeaderProps {
  children: ReactNode
  /** Stays below the scrolled content: a page's main button, an input row. */
  footer?: ReactNode
  /** Stays between header and content: tabs, filters, a search field. */
  pinned?: ReactNode
  onRefresh?: () => Promise<void>
  /** It tells hours of forecasts or catches, which are China's wherever the phone is. */
  tellsHours?: boolean
  /** Without the usual padding round the content. */
  bare?: boolean
  /**
   * The address of a drawing for the top of the content. It reaches 60 above the screen, for phones whose content
   * begins lower. The header only appears once something scrolls below it.
   */
  picture?: string
  /** The drawing is dark: the header's words stand on it in white. */
  darkPicture?: boolean
}

/** A screen with its header and content that scrolls. */
export function Page({
  children,
  footer,
  pinned,
  onRefresh,
  tellsHours,
  bare,
  picture,
  darkPicture,
  ...header
}: PageProps) {
  const content = (
    <div
      className={`${styles.content} ${bare ? styles.bare : ''}`}
      style={picture ? { backgroundImage: `url("${picture}")` } : undefined}
    >
      {tellsHours && <ChinaClockNote />}
      {children}
    </div>
  )
  return (
    <div className={`${styles.page} ${picture ? styles.pictured : ''} ${darkPicture ? styles.dark : ''}`}>
      <PageHeaderBar {...header} />
      {pinned}
      <main className={styles.scroll}>
        {onRefresh ? (
          <PullToRefresh
            onRefresh={onRefresh}
            pullingText="下拉刷新"
            canReleaseText="松开刷新"
            // The page itself or a toast says how it went.
            completeText=""
            completeDelay={0}
          >
            {content}
          </PullToRefresh>
        ) : (
          content
        )}
      </main>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  )
}
