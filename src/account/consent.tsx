/*
 * Draws the requests for consent to the user agreement and the privacy policy: a row with a tick
 * box, and two notice cards. All three share one pair of document links, which differ only in the
 * words between and after them. The row keeps no state: it is given the tick and reports the
 * opposite on a tap, and the parent has to hand the new value back.
 */
import { Check, Info, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './consent.module.css'
import { openPrivacyPolicy, openUserAgreement } from './legal'

/** `after` is a sign that must not begin the next line. */
function DocumentLinks({ between, after }: { between: string; after?: string }) {
  // The second link and the sign after it share one span, so that they can be styled to stay on
  // the same line.
  return (
    <>
      <button type="button" className={styles.link} onClick={openUserAgreement}>
        《用户协议》
      </button>
      {between}
      <span className={styles.together}>
        <button type="button" className={styles.link} onClick={openPrivacyPolicy}>
          《隐私政策》
        </button>
        {after}
      </span>
    </>
  )
}

/**
 * Only the drawing of the box. The button around it has to bring the checkbox role, the label and
 * the handler.
 */
export function TickBox({ ticked }: { ticked: boolean }) {
  return <span className={`${styles.box} ${ticked ? styles.ticked : ''}`}>{ticked && <Check />}</span>
}

/** The login page's own question. */
export function AgreementCheckRow({
  ticked,
  onChange,
}: {
  ticked: boolean
  onChange: (ticked: boolean) => void
}) {
  // The links stand outside the checkbox button, because HTML allows no button within another and
  // opening a document must not change the tick.
  return (
    <div className={styles.row}>
      <button
        type="button"
        role="checkbox"
        aria-checked={ticked}
        aria-label="同意用户协议和隐私政策"
        className={styles.tick}
        onClick={() => onChange(!ticked)}
      >
        <TickBox ticked={ticked} />
      </button>
      <p>
        我已阅读并同意
        <DocumentLinks between="和" />
      </p>
    </div>
  )
}

/** On the first page that a new user sees. */
export function AgreementNoticeCard() {
  return (
    <NoticeCard icon={<Info />}>
      为了更好地保障您的个人权益，请仔细阅读并同意 <DocumentLinks between=" 和 " />
    </NoticeCard>
  )
}

/** Shown after the user has refused. */
export function ConsentRequiredCard() {
  return (
    <NoticeCard icon={<TriangleAlert />} className={styles.warning}>
      使用本应用需要您同意 <DocumentLinks between=" 和 " after="，" />
      请仔细阅读后再决定是否继续使用
    </NoticeCard>
  )
}

function NoticeCard({
  icon,
  className = '',
  children,
}: {
  icon: ReactNode
  className?: string
  children: ReactNode
}) {
  // The empty default of `className` keeps the word "undefined" out of the class list when a card
  // has no style of its own.
  return (
    <p className={`${styles.card} ${className}`}>
      {icon}
      {children}
    </p>
  )
}
