/*
 * Shows a panel in which a colour is mixed and hands the result back through a promise.
 * `pickColour` opens the panel, `ColourPicker` keeps the mixed colour in its own state, and the
 * caller learns of it only when `close` is called.
 */
import { useState } from 'react'
import { HexColorPicker } from 'react-colorful'
import { WideButton } from '../common/controls/WideButton'
import { showPanel } from '../common/popups/dialogs'
import styles from './ColourPickerDialog.module.css'
import { canonicalHexColor } from './hexColor'

/** Lets the user mix any colour; gives nothing when he leaves it. */
export const pickColour = (title: string, colour: string): Promise<string | undefined> =>
  showPanel<string>(close => <ColourPicker title={title} initial={colour} close={close} />)

/**
 * The swatch, the picker and the digits all read one state. A mixed value that `canonicalHexColor`
 * cannot turn into a colour puts `initial` back.
 */
function ColourPicker({
  title,
  initial,
  close,
}: {
  title: string
  initial: string
  /**
   * Without a colour the choice counts as cancelled.
   */
  close: (colour?: string) => void
}) {
  const [colour, setColour] = useState(initial)
  return (
    <div>
      <header className={styles.head}>
        {title}
        <span className={styles.swatch} style={{ background: colour }} />
      </header>
      <HexColorPicker
        className={styles.picker}
        color={colour}
        onChange={mixed => setColour(canonicalHexColor(mixed) ?? initial)}
      />
      <p className={styles.digits}>{colour}</p>
      <div className={styles.buttons}>
        <WideButton look="outlined" onClick={() => close()}>
          取消
        </WideButton>
        <WideButton onClick={() => close(colour)}>确定</WideButton>
      </div>
    </div>
  )
}
