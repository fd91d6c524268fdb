/*
 * Shows the chosen option on a button and opens a menu of all options below it. Whether the menu
 * is open is kept here; the choice belongs to the caller, who gets the key through onChoose and
 * passes it back as chosen.
 */
import { Popover } from 'antd-mobile'
import { Check, ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { useBackKey } from '../../common/popups/useBackKey'
import styles from './SpeciesMenu.module.css'

interface SpeciesMenuProps<K> {
  /** The first stands for all of them. */
  options: readonly { key: K; name: string }[]
  /**
   * Has to be the key of one of the options, else the button has no name and no option is ticked.
   */
  chosen: K
  onChoose: (key: K) => void
}

/** Narrows a list or a chart to one species. */
export function SpeciesMenu<K extends string | number>({ options, chosen, onChoose }: SpeciesMenuProps<K>) {
  const [open, setOpen] = useState(false)
  // Lets the back key close the menu while it is open.
  useBackKey(open, () => setOpen(false))
  return (
    <Popover.Menu
      visible={open}
      onVisibleChange={setOpen}
      trigger="click"
      placement="bottom-end"
      maxCount={6}
      actions={options.map(({ key, name }) => ({
        key,
        text: (
          <span className={styles.option} aria-current={key === chosen}>
            {name}
            {key === chosen && <Check />}
          </span>
        ),
        onClick: () => onChoose(key),
      }))}
    >
      <button type="button" className={styles.menu} aria-label="选择鱼种" aria-expanded={open}>
        <span>{options.find(({ key }) => key === chosen)?.name}</span>
        <ChevronDown />
      </button>
    </Popover.Menu>
  )
}
