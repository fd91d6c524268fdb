/*
 * Opens sheets and boxes by call and gives the user's answer as a promise. Action sheets go
 * through openCalledSheet, the other boxes through openBox, which draws Box around a title,
 * content and buttons. A button that carries an answer settles the promise first and then closes;
 * the closing ends in onClose, as do the back key and a tap on the mask, and a later resolve no
 * longer counts. Where isDoneTwice reports a repeat, no second box opens and the call ends as if
 * the user had turned away.
 */
import { CenterPopup } from 'antd-mobile'
import { renderImperatively } from 'antd-mobile/es/utils/render-imperatively'
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { AppTextField } from '../controls/AppTextField'
import { openCalledSheet, type SheetProps } from './CalledSheet'
import styles from './dialogs.module.css'
import { isDoneTwice } from './doubleTap'
import { enter } from './enter'
import './kitRender'
import options from './options.module.css'
import { popups, showToast } from './toast'
import { useBackKey } from './useBackKey'

interface ActionSheetItem {
  /**
   * Also the React key of its button, so labels must differ within one sheet.
   */
  label: string
  onPressed: () => void
  isDestructive?: boolean
}

/** Lets the user choose one of several actions, which runs after the sheet has closed. */
export function showActionSheet(
  items: ActionSheetItem[],
  { title, message }: { title?: string; message?: string } = {},
): Promise<void> {
  // The joined labels alone identify the sheet; title and message play no part. On a repeat no
  // action runs.
  if (isDoneTwice(items.map(({ label }) => label).join())) return Promise.resolve()
  return new Promise(resolve => {
    let chosen: ActionSheetItem | undefined
    // Serves the options and the cancel button: without an item chosen stays undefined, and the
    // sheet closes with nothing to run.
    const close = (item?: ActionSheetItem) => {
      chosen = item
      closeSheet()
    }
    const closeSheet = openCalledSheet<ActionSheetItem>({
      title,
      Content: sheet => <Actions items={items} message={message} {...sheet} />,
      close,
      // Both a choice and a dismissal end here. The action runs before resolve, so its synchronous
      // effects are there when the caller goes on; askChoice relies on this order.
      afterClose: () => {
        chosen?.onPressed()
        resolve()
      },
    })
  })
}

interface ActionsProps extends SheetProps<ActionSheetItem> {
  items: readonly ActionSheetItem[]
  message?: string
}

const Actions = ({ items, message, close }: ActionsProps) => (
  <>
    {message && <p className={options.message}>{message}</p>}
    {items.map(item => (
      <button
        key={item.label}
        type="button"
        className={options.option}
        data-destroys={item.isDestructive || undefined}
        onClick={() => close(item)}
      >
        {item.label}
      </button>
    ))}
    <button type="button" className={`${options.option} ${options.cancel}`} onClick={() => close()}>
      取消
    </button>
  </>
)

/** The one of these that the user taps; nothing when he turns away. */
export async function askChoice<T>(
  choices: readonly { label: string; value: T }[],
  about?: { title: string; message: string },
): Promise<T | undefined> {
  // Stays undefined when no option is tapped, so a choice whose value is undefined cannot be told
  // from turning away.
  let chosen: T | undefined
  const choose = (value: T) => () => {
    chosen = value
  }
  // The handlers only store a value. showActionSheet resolves after the handler has run, so chosen
  // is set by the time this await ends.
  await showActionSheet(
    choices.map(({ label, value }) => ({ label, onPressed: choose(value) })),
    about,
  )
  return chosen
}

interface Question {
  title?: string
  content?: ReactNode
  confirm?: string
  cancel?: string
  /**
   * Gives the confirm button the danger look instead of the bold one.
   */
  destructive?: boolean
}

/** Whether the user says yes; the back key and a tap beside the box mean no. */
export const askQuestion = async (question: Question) => (await askYesOrNo(question)) === true

/** The same where a no has consequences, too: nothing when the user turns away without an answer. */
export function askYesOrNo({ title, content, confirm = '确定', cancel = '取消', destructive }: Question) {
  // Neither yes nor no: askQuestion turns this undefined into false, while callers of askYesOrNo
  // can tell it from a refusal.
  if (isDoneTwice(`${title} ${confirm}`)) return Promise.resolve(undefined)
  return new Promise<boolean | undefined>(resolve => {
    const answer = (yes: boolean) => () => {
      // Must come before close, as closing calls onClose, whose undefined would otherwise be the
      // result.
      resolve(yes)
      box.close()
    }
    const actions: Action[] = [
      { text: cancel, onClick: answer(false) },
      { text: confirm, look: destructive ? 'danger' : 'bold', onClick: answer(true) },
    ]
    const box = openBox({ title, content, actions, onClose: () => resolve(undefined) })
  })
}

/** Before changes are lost that have not been saved, or published. */
export const askToDiscard = (missing: '保存' | '发布') =>
  askQuestion({
    title: '放弃编辑',
    content: `所做的修改还没有${missing}，退出后无法找回。`,
    confirm: '放弃',
    cancel: '继续编辑',
    destructive: true,
  })

/** What is deleted, by its kind and its name. */
export const askToDelete = (kind: string, name: string) =>
  askQuestion({
    title: `删除${kind}`,
    content: `确认删除“${name}”？`,
    confirm: '删除',
    destructive: true,
  })

interface TextQuestion {
  title: string
  hintText: string
  confirm: string
  initial?: string
  maxLength: number
}

/** A line of the user's, without the blanks around it; missing when the box is left. Takes no empty one. */
export function askText({ title, hintText, confirm, initial = '', maxLength }: TextQuestion) {
  if (isDoneTwice(title)) return Promise.resolve(undefined)
  return new Promise<string | undefined>(resolve => {
    // Kept outside React, because finish is made once and must read the newest text. It starts
    // with initial, so confirming without typing gives that back.
    let answer = initial
    const close = () => {
      resolve(undefined)
      box.close()
    }
    const finish = () => {
      // With nothing but blanks the promise stays open and so does the box, and the user can go on
      // typing. The hint completes the sentence: 输入名称 becomes 请输入名称.
      if (answer.trim() === '') return showToast(`请${hintText}`)
      // Blanks inside the line stay: "  a b " gives "a b".
      resolve(answer.trim())
      box.close()
    }
    const content = (
      <TextAnswer
        hintText={hintText}
        initial={initial}
        maxLength={maxLength}
        onChanged={text => {
          answer = text
        }}
        onSubmitted={finish}
      />
    )
    const actions: Action[] = [
      { text: '取消', onClick: close },
      { text: confirm, look: 'bold', onClick: finish },
    ]
    const box = openBox({ title, content, actions, onClose: () => resolve(undefined) })
  })
}

function TextAnswer({ initial, onChanged, ...field }: TextAnswerProps) {
  // The state redraws the field, while onChanged carries the same text out to askText; both are
  // needed, as the box itself is not drawn again while the user types.
  const [text, setText] = useState(initial)
  const changed = (next: string) => {
    setText(next)
    onChanged(next)
  }
  return <AppTextField autoFocus value={text} onChanged={changed} {...field} />
}

interface TextAnswerProps extends Pick<TextQuestion, 'hintText' | 'maxLength'> {
  initial: string
  onChanged: (text: string) => void
  onSubmitted: () => void
}

/** Explains something; "知道了" closes it. */
export function showInfo(title: string, content: ReactNode): Promise<void> {
  return new Promise(resolve => {
    const actions: Action[] = [{ text: '知道了', look: 'bold', onClick: () => box.close() }]
    // The button only closes the box, so the button, the back key and the mask all settle the
    // promise through onClose.
    const box = openBox({ title, content, actions, onClose: resolve })
  })
}

/** A box of the caller's own; gives what it closes with, or nothing when it is dismissed. */
export function showPanel<T>(draw: (close: (result?: T) => void) => ReactNode): Promise<T | undefined> {
  return new Promise(resolve => {
    const close = (result?: T) => {
      resolve(result)
      box.close()
    }
    // draw is called once, before box has its value: it may pass close to a handler but must not
    // call it while drawing.
    const box = openBox({ content: draw(close), onClose: () => resolve(undefined) })
  })
}

interface Action {
  /**
   * Also the React key of the button, so two actions of one box need different texts.
   */
  text: string
  onClick: () => void
  look?: 'bold' | 'danger'
}

interface BoxProps {
  title?: string
  content?: ReactNode
  actions?: readonly Action[]
  onClose: () => void
  /** Set by the kit. */
  visible?: boolean
  afterClose?: () => void
}

/**
 * The box is drawn outside the caller's tree, so React contexts of the page do not reach its
 * content.
 */
const openBox = (props: BoxProps) => renderImperatively(<Box {...props} />)

/** The back key and, once it rests, a tap beside it close the box. */
function Box({ visible = false, onClose, afterClose, ...box }: BoxProps) {
  // A ref is enough, as only the tap handler reads it. It turns true when the opening has
  // finished; the check of visible beside it ignores taps while the box is closing.
  const rests = useRef(false)
  useBackKey(visible, onClose)
  // What letToastWait returns serves as the cleanup, so the waiting ends when visible turns false
  // or the box is removed.
  useEffect(() => (visible ? popups.letToastWait() : undefined), [visible])
  return (
    <CenterPopup
      visible={visible}
      onMaskClick={() => visible && rests.current && onClose()}
      afterShow={() => {
        rests.current = true
      }}
      afterClose={afterClose}
    >
      <BoxContent visible={visible} {...box} />
    </CenterPopup>
  )
}

function BoxContent({ visible, title, content, actions }: Omit<BoxProps, 'onClose'>) {
  const box = useRef<HTMLDivElement>(null)
  // Links the dialog to its content for screen readers, but only where there are actions; a panel
  // from showPanel has none and goes without the description.
  const words = useId()
  useEffect(() => (visible ? enter(box.current!) : undefined), [visible])
  return (
    <div
      ref={box}
      className={`${styles.box} ${visible ? styles.open : ''}`}
      role="dialog"
      aria-modal
      aria-describedby={actions && words}
    >
      {title && <h2 className={styles.title}>{title}</h2>}
      {content && (
        <div id={words} className={`${styles.content} ${typeof content === 'string' ? styles.text : ''}`}>
          {content}
        </div>
      )}
      {actions && (
        <div className={styles.actions}>
          {actions.map(({ text, look, onClick }) => (
            <button
              key={text}
              type="button"
              className={look && styles[look]}
              data-destroys={look === 'danger' || undefined}
              onClick={onClick}
            >
              {text}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
