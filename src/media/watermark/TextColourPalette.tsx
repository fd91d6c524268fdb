/*
 * Opens a panel with a colour board and resolves with the colour that the user confirms. The state
 * is a point on the board, not a colour: the starting colour is turned into a point once, and the
 * chosen colour is computed from the point on each render. Pressing or dragging moves the point,
 * and swatch, knob and code follow from it.
 */
import { type PointerEvent, useState } from 'react'
import { clamp } from '../../base/numbers'
import { WideButton } from '../../common/controls/WideButton'
import { showPanel } from '../../common/popups/dialogs'
import { paletteColorAt, palettePointOf } from './paletteColour'
import styles from './TextColourPalette.module.css'

/** Lets the user pick any colour; nothing comes back when they change their mind. */
export const openTextColourPalette = (colour: string) =>
  showPanel<string>(close => <TextColourPalette colour={colour} close={close} />)

function TextColourPalette({ colour, close }: { colour: string; close: (chosen?: string) => void }) {
  const [point, setPoint] = useState(() => palettePointOf(colour))
  const chosen = paletteColorAt(point)
  // Turns the pointer's place into fractions of the board: at 150 on a board that starts at 50 and
  // is 200 wide, x is 0.5. Clamping holds the knob at the edge when the finger goes beyond it.
  const pick = ({ clientX, clientY, currentTarget }: PointerEvent<HTMLElement>) => {
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    const share = (length: number, whole: number) => clamp(length / whole, 0, 1)
    setPoint({ x: share(clientX - left, width), y: share(clientY - top, height) })
  }
  return (
    <div className={styles.palette}>
      <h2>调色盘</h2>
      <div className={styles.chosen} style={{ background: chosen }} />
      <p>点击色盘取色</p>
      <div
        className={styles.board}
        role="img"
        aria-label="色盘"
        onPointerDown={event => {
          // With the pointer captured, the board keeps getting its moves outside its own bounds.
          event.currentTarget.setPointerCapture(event.pointerId)
          pick(event)
        }}
        onPointerMove={event => event.buttons > 0 && pick(event)}
      >
        <span
          className={styles.knob}
          style={{ '--x': `${point.x * 100}%`, '--y': `${point.y * 100}%` } as object}
        />
      </div>
      <output>#FF{chosen.slice(1).toUpperCase()}</output>
      <div className={styles.buttons}>
        <WideButton look="outlined" onClick={() => close()}>
          取消
        </WideButton>
        <WideButton onClick={() => close(chosen)}>确定</WideButton>
      </div>
    </div>
  )
}
