/*
 * Turns the kit's imperative boxes into promises. Each function opens one, holds the back key
 * while it is open and releases it in onClose. A promise keeps its first resolve, so an answer
 * given before closing outlasts the empty one that onClose gives after it.
 */
import { ActionSheet, Dialog } from 'antd-mobile'
import type { ReactNode } from 'react'
import { holdBackKey } from '../../platform/backKey'
import './kitRender'

export interface ActionSheetItem {
  label: string
  onPressed: () => void
  isDestructive?: boolean
}

/** Lets the user choose one of several actions, which runs after the sheet has closed. */
export function showActionSheet(
  items: ActionSheetItem[],
  { title, message }: { title?: string; message?: string } = {},
): Promise<void> {
  return new Promise(resolve => {
    let chosen: ActionSheetItem | undefined
    const sheet = ActionSheet.show({
      actions: items.map((item, index) => ({ key: index, text: item.label, danger: item.isDestructive })),
      extra: (title || message) && [title, message].filter(Boolean).join('\n'),
      cancelText: '取消',
      closeOnAction: true,
      // Only notes the choice, which runs in afterClose. The index fits items because actions are
      // mapped from them one to one.
      onAction: (_, index) => {
        chosen = items[index]
      },
      // The arrow is needed: releaseBack gets its value only after show has returned.
      onClose: () => releaseBack(),
      // After a cancel chosen is still undefined, so nothing runs, yet the promise resolves. What
      // onPressed returns is not awaited.
      afterClose: () => {
        chosen?.onPressed()
        resolve()
      },
    })
    const releaseBack = holdBackKey(() => sheet.close())
  })
}

interface Question {
  title?: string
  content?: ReactNode
  confirm?: string
  cancel?: string
  destructive?: boolean
}

/** Whether the user says yes; the back key and a tap beside the box mean no. */
export function askQuestion({ title, content, confirm = '确定', cancel = '取消', destructive }: Question) {
  return new Promise<boolean>(resolve => {
    const answer = (yes: boolean) => () => {
      // Must come before close, which leads to onClose: its resolve(false) would otherwise arrive
      // first and turn a yes into a no.
      resolve(yes)
      dialog.close()
    }
    const dialog = Dialog.show({
      title,
      content,
      closeOnMaskClick: true,
      actions: [
        [
          { key: 'cancel', text: cancel, onClick: answer(false) },
          { key: 'confirm', text: confirm, bold: true, danger: destructive, onClick: answer(true) },
        ],
      ],
      onClose: () => {
        releaseBack()
        // Counts only when no button has answered, as after a tap on the mask.
        resolve(false)
      },
    })
    const releaseBack = holdBackKey(answer(false))
  })
}

/** Explains something; "知道了" closes it. */
export function showInfo(title: string, content: ReactNode): Promise<void> {
  return new Promise(resolve => {
    const dialog = Dialog.show({
      title,
      content,
      closeOnMaskClick: true,
      closeOnAction: true,
      actions: [{ key: 'ok', text: '知道了', bold: true }],
      onClose: () => {
        releaseBack()
        resolve()
      },
    })
    const releaseBack = holdBackKey(() => dialog.close())
  })
}

/** A box of the caller's own; gives what it closes with, or nothing when it is dismissed. */
export function showPanel<T>(draw: (close: (result?: T) => void) => ReactNode): Promise<T | undefined> {
  return new Promise(resolve => {
    const close = (result?: T) => {
      resolve(result)
      panel.close()
    }
    // draw runs before panel has its value, so it may hand close to a handler but must not call it
    // while drawing.
    const panel = Dialog.show({
      content: draw(close),
      closeOnMaskClick: true,
      onClose: () => {
        releaseBack()
        resolve(undefined)
      },
    })
    const releaseBack = holdBackKey(() => panel.close())
  })
}
