import { clamp } from '../../base/numbers'
import styles from './selectionMenu.module.css'

type Field = HTMLInputElement | HTMLTextAreaElement

const selectedLength = ({ selectionStart, selectionEnd }: Field) =>
  (selectionEnd ?? 0) - (selectionStart ?? 0)

/** These commands are the only ones that the field's own "undo" knows. */
const edit = (command: string, text?: string) => document.execCommand(command, false, text)

interface Action {
  label: string
  offered: (field: Field) => boolean
  run: (field: Field) => unknown
}

const actions: Action[] = [
  { label: '剪切', offered: field => selectedLength(field) > 0, run: () => edit('cut') },
  { label: '复制', offered: field => selectedLength(field) > 0, run: () => edit('copy') },
  {
    label: '粘贴',
    // Pages that came without encryption may not read it.
    offered: () => navigator.clipboard !== undefined,
    run: async field => {
      const text = await navigator.clipboard.readText().catch(() => '')
      field.focus()
      if (text) edit('insertText', text)
    },
  },
  {
    label: '全选',
    offered: field => selectedLength(field) < field.value.length,
    run: field => field.select(),
  },
]

/** What can be done with a field's text, above where the finger lies. A tap elsewhere closes it. */
export function showSelectionMenu(field: Field, { x, y }: { x: number; y: number }) {
  const offered = actions.filter(action => action.offered(field))
  if (field.disabled || offered.length === 0) return
  const menu = document.createElement('div')
  menu.className = styles.menu!
  menu.popover = 'auto'
  // The field keeps its selection and the keyboard.
  menu.addEventListener('pointerdown', event => event.preventDefault())
  menu.addEventListener('mousedown', event => event.preventDefault())
  menu.addEventListener('toggle', ({ newState }) => newState === 'closed' && menu.remove())
  for (const { label, run } of offered) {
    const button = document.createElement('button')
    button.type = 'button'
    button.textContent = label
    button.addEventListener('click', () => {
      menu.hidePopover()
      run(field)
    })
    menu.append(button)
  }
  // Beside the field: an open dialog would take the focus back from anything outside of it.
  field.parentElement!.append(menu)
  field.focus()
  menu.showPopover()
  const { offsetWidth: width, offsetHeight: height } = menu
  const left = clamp(x - width / 2, 8, innerWidth - width - 8)
  menu.style.left = `${left}px`
  menu.style.top = `${Math.max(8, y - height - 16)}px`
}
