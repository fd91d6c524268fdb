import { Palette } from 'lucide-react'
import { pickColour } from './ColourPickerDialog'
import styles from './ColourSwatches.module.css'

interface Props {
  /** Ready-made ones. */
  colours: readonly string[]
  chosen: string
  onChosen: (colour: string) => void
  /** Of the dialog in which the user mixes a colour of his own. */
  title: string
}

/** Colours to choose from; the last one may be any. */
export function ColourSwatches({ colours, chosen, onChosen, title }: Props) {
  const mix = async () => {
    const mixed = await pickColour(title, chosen)
    if (mixed) onChosen(mixed)
  }
  return (
    <div className={styles.swatches}>
      {colours.map(colour => (
        <button
          key={colour}
          type="button"
          className={styles.swatch}
          aria-label={colour}
          aria-pressed={colour === chosen}
          style={{ background: colour }}
          onClick={() => onChosen(colour)}
        />
      ))}
      <button
        type="button"
        className={styles.swatch}
        aria-label={title}
        aria-pressed={!colours.includes(chosen)}
        style={{ background: chosen }}
        onClick={mix}
      >
        <Palette />
      </button>
    </div>
  )
}
