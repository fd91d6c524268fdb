/*
 * Draws the sign-in form for a phone number and a four-box code, and holds no sign-in state
 * itself. Number, code and countdown live in the model; the observer draws again when they change,
 * and edits go back through the model's setters. Asking for a code and signing in are separate
 * paths: the first calls sms.request from a plain button, the second goes through the form's
 * submit event to loginWithCode.
 */
import { CircleX } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useRef } from 'react'
import { AppTextField } from '../../common/controls/AppTextField'
import { WideButton } from '../../common/controls/WideButton'
import type { LoginModel } from './LoginModel'
import styles from './PhoneCodeForm.module.css'

export const PhoneCodeForm = observer(({ model }: { model: LoginModel }) => {
  const { phone, sms } = model
  const codeField = useRef<HTMLInputElement>(null)
  useEffect(() => {
    // Depends on sent alone and not on the seconds, so the countdown doesn't pull the focus back
    // each second while the user is in another field.
    if (sms.sent) codeField.current?.focus()
  }, [sms.sent])
  return (
    <form
      className={styles.form}
      onSubmit={event => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault()
        void model.loginWithCode()
      }}
    >
      <p className={styles.label}>手机号码</p>
      <AppTextField
        className={styles.phone}
        value={phone}
        onChanged={model.setPhone}
        hintText="请输入手机号"
        inputMode="tel"
        leading={<span className={styles.prefix}>+86</span>}
        trailing={
          <>
            {phone && (
              <button
                type="button"
                className={styles.clear}
                aria-label="清空"
                onClick={() => model.setPhone('')}
              >
                <CircleX />
              </button>
            )}
            <button
              type="button"
              className={styles.send}
              disabled={sms.busy || phone.length !== 11}
              onClick={sms.request}
            >
              {sms.buttonText}
            </button>
          </>
        }
      />
      <p className={styles.label}>验证码</p>
      <CodeCells field={codeField} code={model.code} onChange={model.setCode} />
      <p className={styles.hint}>{sms.sent && '验证码已发送至您的手机'}</p>
      <WideButton type="submit" disabled={!model.complete}>
        立即登录
      </WideButton>
    </form>
  )
})

interface CodeCellsProps {
  field: RefObject<HTMLInputElement | null>
  code: string
  onChange: (code: string) => void
}

/** Four boxes under one invisible input. Coming back to a refused code, one types over it. */
function CodeCells({ field, code, onChange }: CodeCellsProps) {
  // The box whose index equals the length of the code is marked as the next one. With "12" typed,
  // boxes 0 and 1 show the digits, box 2 is active and box 3 stays empty; with four characters
  // none is active.
  return (
    <div className={styles.cells}>
      {[0, 1, 2, 3].map(index => (
        <span key={index} className={`${styles.cell} ${index === code.length ? styles.active : ''}`}>
          {code[index]}
        </span>
      ))}
      <input
        ref={field}
        className={styles.code}
        value={code}
        aria-label="验证码"
        inputMode="numeric"
        autoComplete="one-time-code"
        onFocus={event => event.currentTarget.select()}
        onChange={event => onChange(event.currentTarget.value)}
      />
    </div>
  )
}
