/*
 * Asks whether to sign in with the masked number on show and passes the decision to `answer`:
 * false from the close button, true from the login button once the box is ticked. The tick is kept
 * in the dialog and shared with the terms below, which change it through a callback. The dialog
 * does not hide itself; the answer clears the question in the one-tap model, and the page then
 * stops drawing it.
 */
import { X } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Logo } from '../../common/art/Brand'
import { WideButton } from '../../common/controls/WideButton'
import { enter } from '../../common/popups/enter'
import { showToast } from '../../common/popups/toast'
import { openWebView } from '../../web/pages'
import { TickBox } from '../consent'
import type { OneTapOffer } from './OneTap'
import styles from './OneTapAuthDialog.module.css'

interface OneTapAuthDialogProps {
  offer: OneTapOffer
  answer: (login: boolean) => void
}

/** Belongs to the page, not to the screen, since the carrier's terms open over it. */
export function OneTapAuthDialog({ offer, answer }: OneTapAuthDialogProps) {
  // Starts unticked whenever the dialog is opened, and is separate from the tick on the login
  // page, which concerns the app's own documents.
  const [agreed, setAgreed] = useState(false)
  const box = useRef<HTMLDivElement>(null)
  // React fills the ref before it runs effects, so the element is there. The empty list starts the
  // entrance once for each opening and not again at every tick.
  useEffect(() => enter(box.current!), [])
  // The login button checks the tick itself, so a tap without it brings a toast and leaves the
  // question open.
  return (
    <div className={styles.mask}>
      <div ref={box} className={styles.dialog} role="dialog" aria-modal aria-label="一键登录">
        <button type="button" className={styles.close} aria-label="关闭" onClick={() => answer(false)}>
          <X />
        </button>
        <Logo />
        <p className={styles.number}>{offer.maskedNumber}</p>
        <WideButton waiting={!agreed} onClick={() => (agreed ? answer(true) : showToast('请先同意隐私协议'))}>
          一键登录
        </WideButton>
        <p className={styles.slogan}>{offer.slogan}</p>
        <Terms offer={offer} agreed={agreed} onToggle={() => setAgreed(!agreed)} />
      </div>
    </div>
  )
}

interface TermsProps {
  offer: OneTapOffer
  agreed: boolean
  onToggle: () => void
}

function Terms({ offer: { terms, operator }, agreed, onToggle }: TermsProps) {
  // The words around the link toggle the tick like the box does, while the link only opens the
  // carrier's terms. Without terms, the first part and the link fall away and the sentence begins
  // with '授权', for example '授权中国电信获取本机号码'.
  return (
    <div className={styles.terms}>
      <button type="button" role="checkbox" aria-checked={agreed} aria-label="同意" onClick={onToggle}>
        <TickBox ticked={agreed} />
      </button>
      <p>
        {terms && (
          <>
            <button type="button" onClick={onToggle}>
              登录即同意
            </button>
            <button
              type="button"
              className={styles.link}
              onClick={() => openWebView(terms.title, terms.address)}
            >
              《{terms.title}》
            </button>
          </>
        )}
        <button type="button" onClick={onToggle}>
          {terms ? '并授权' : '授权'}
          <b>{operator}</b>获取本机号码
        </button>
      </p>
    </div>
  )
}
