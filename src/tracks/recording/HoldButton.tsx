import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import { makeModel } from '../../base/model'
import { askQuestion } from '../../common/popups/dialogs'
import { tick } from '../../platform/haptics'
import styles from './RecordingPanel.module.css'

interface HoldButtonProps {
  icon: ReactNode
  onHeld: () => Promise<unknown>
  /** It is pressed once more, while that goes on. */
  onAgain: () => void
}

/** Ends the recording after a long press. A short touch, which may be a mistake, does nothing. */
export const HoldButton = observer(({ icon, onHeld, onAgain }: HoldButtonProps) => {
  const [hold] = useState(() => new Hold(onHeld, onAgain))
  useEffect(() => hold.letGo, [hold])
  const { progress, ending } = hold
  return (
    <button
      type="button"
      className={`${styles.button} ${styles.end}`}
      onPointerDown={event => {
        event.currentTarget.setPointerCapture(event.pointerId)
        tick()
        hold.press(event.timeStamp)
      }}
      onClick={event => hold.click(event.timeStamp)}
      onPointerUp={hold.letGo}
      onPointerCancel={hold.letGo}
      onContextMenu={event => event.preventDefault()}
    >
      <span>
        {icon}
        {(progress > 0 || ending) && (
          <svg viewBox="0 0 44 44" className={styles.ring} aria-hidden="true">
            <circle cx="22" cy="22" r="20" pathLength="1" strokeDasharray={`${progress} 1`} />
          </svg>
        )}
      </span>
      {ending ? '结束中' : progress > 0 ? '继续按住' : '长按结束'}
    </button>
  )
})

const holdTime = 1200
/** Milliseconds. No finger presses a button for less: it was chosen by a screen reader or a key. */
const shortestTouch = 10

/** A press that must last before it does anything, and then does it once. */
export class Hold {
  /** From 0 to 1. */
  progress = 0
  ending = false
  private timer?: ReturnType<typeof setInterval>
  private pressedAt = Number.POSITIVE_INFINITY

  constructor(
    private readonly held: () => Promise<unknown>,
    private readonly again = () => {},
  ) {
    makeModel<this, 'held' | 'again' | 'timer' | 'pressedAt'>(this, {
      held: false,
      again: false,
      timer: false,
      pressedAt: false,
    })
  }

  /** Whoever hears the screen can't hold it, and is asked. */
  async click(at = 0) {
    const isTouch = at - this.pressedAt >= shortestTouch
    this.pressedAt = Number.POSITIVE_INFINITY
    if (isTouch) return
    if (this.ending) this.again()
    else if (await askQuestion({ title: '结束记录？', confirm: '结束' })) this.end()
  }

  press(at = 0) {
    this.pressedAt = at
    if (this.ending) return this.again()
    if (this.timer !== undefined) return
    const start = Date.now()
    this.timer = setInterval(() => this.grow((Date.now() - start) / holdTime), 40)
  }

  private grow(progress: number) {
    this.progress = Math.min(1, progress)
    if (progress >= 1) this.end()
  }

  private end() {
    this.ending = true
    clearInterval(this.timer)
    void this.held().finally(() =>
      runInAction(() => {
        this.ending = false
        this.letGo()
      }),
    )
  }

  letGo() {
    if (this.ending) return
    clearInterval(this.timer)
    this.timer = undefined
    this.progress = 0
  }
}
