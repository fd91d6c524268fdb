/*
 * Two plain views stand in for content: a spinner with a caption while something loads, and a
 * message with a retry button after a failure.
 */
import { CircleAlert, WifiOff } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { whenNetworkReturns } from '../../net/networkReturn'
import { loadFailedText } from '../../net/userTexts'
import styles from './loadStateViews.module.css'

export function LoadingView({ text = '加载中...' }: { text?: string }) {
  return (
    <div className={`${styles.view} ${styles.waiting}`} role="status">
      <span className={styles.spinner} />
      <span className={styles.caption}>{text}</span>
    </div>
  )
}

export const drawingFailedText = '页面显示出错，请重试'

/** Tries again by itself, too, as soon as the phone finds a network. */
export function FailedView({ message = loadFailedText, retry }: { message?: string; retry: () => void }) {
  // Calls the newest retry, so the listener need not be set again when the parent passes another
  // function.
  const retryByItself = useEffectEvent(retry)
  // The function that whenNetworkReturns gives is the cleanup, so nothing is retried once the view
  // is gone.
  useEffect(() => whenNetworkReturns(retryByItself), [])
  const Sign = navigator.onLine ? CircleAlert : WifiOff
  return (
    <div className={styles.view} role="alert">
      <Sign className={styles.picture} strokeWidth={1.2} />
      <span className={styles.muted}>{message}</span>
      <button type="button" className={styles.retry} onClick={retry}>
        重试
      </button>
    </div>
  )
}
