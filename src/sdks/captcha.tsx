/*
 * Shows a sliding puzzle in a panel and turns its solution into a `CaptchaPass`. `load` fetches a
 * challenge, the slider moves the piece, and `check` sends the position with the challenge's lot
 * number. Success closes the panel with the pass, while a failure loads another challenge and
 * shows the error as its hint.
 */
import { RefreshCw } from 'lucide-react'
import { useCallback, useEffect, useState } from 'react'
import { number, record, text } from '../base/readers'
import { WideButton } from '../common/controls/WideButton'
import { errorText } from '../common/loading/LoadState'
import { OneAtATime } from '../common/loading/OneAtATime'
import { showPanel } from '../common/popups/dialogs'
import { deployment } from '../platform/deployment'
import styles from './captcha.module.css'
import { PuzzlePicture, pieceWidth } from './captchaPicture'
import { askStandIn } from './standIn'

/** What the captcha service hands out for a solved challenge; the server asks it whether that is true. */
export interface CaptchaPass {
  captcha_id: string
  captcha_output: string
  gen_time: string
  pass_token: string
  lot_number: string
}

/**
 * `gap` is in hundredths of the picture's width, but `height` in hundredths of its height: 50 puts
 * the piece's top at 30 of 60.
 */
const readChallenge = record({ lotNumber: text, gap: number, height: number })
type Challenge = NonNullable<ReturnType<typeof readChallenge>>

const task = '拖动滑块，拼好图片'

/** Shows a challenge; nothing comes back when the user closes it. */
export const solveCaptcha = () => showPanel<CaptchaPass>(close => <SlidePuzzle onSolved={close} />)

function SlidePuzzle({ onSolved }: { onSolved: (pass: CaptchaPass) => void }) {
  const [challenge, setChallenge] = useState<Challenge>()
  // Where the piece's left edge is, on the same scale as `gap`: with a gap of 40, position 38 is
  // near enough and 30 is still too far left. 0 also means that nobody has moved it.
  const [position, setPosition] = useState(0)
  const [message, setMessage] = useState(task)
  // Kept in state so that all renders share one instance: letting go of the slider, Enter and the
  // button all start the same check.
  const [checking] = useState(() => new OneAtATime())

  const load = useCallback(async (hint = task) => {
    // Taking the old challenge away first disables the slider, so nobody can answer it while the
    // next one is on its way.
    setChallenge(undefined)
    setPosition(0)
    try {
      setChallenge(readChallenge(await askStandIn('captcha')))
      setMessage(hint)
    } catch {
      setMessage('验证加载失败，点右侧图标重试')
    }
  }, [])
  // `load` keeps its identity, so this runs on mounting and not after each move of the slider.
  useEffect(() => void load(), [load])

  const check = async () => {
    // The button is disabled at 0, but the slider's own events still get here.
    if (!challenge || position === 0) return
    const { lotNumber } = challenge
    try {
      const { passToken } = await askStandIn('captcha', { lotNumber, position })
      onSolved(passOf(lotNumber, text(passToken) ?? ''))
    } catch (error) {
      // Not awaited, so the check ends here while the next challenge loads.
      void load(errorText(error, '验证失败，请重试'))
    }
  }

  return (
    <div className={styles.puzzle}>
      <h2 className={styles.title}>安全验证</h2>
      <div className={styles.picture}>
        {challenge && <PuzzlePicture gap={challenge.gap} height={challenge.height} position={position} />}
      </div>
      <input
        className={styles.slider}
        type="range"
        aria-label="滑块"
        aria-valuetext={challenge && whereIs(challenge.gap - position)}
        min={0}
        max={100 - pieceWidth}
        step={0.5}
        value={position}
        disabled={!challenge}
        onChange={event => setPosition(event.currentTarget.valueAsNumber)}
        onPointerUp={() => checking.run(check)}
        onKeyDown={event => event.key === 'Enter' && checking.run(check)}
      />
      <p className={styles.hint}>
        {message}
        <button type="button" aria-label="换一张" onClick={() => load()}>
          <RefreshCw />
        </button>
      </p>
      <WideButton disabled={position === 0} onClick={() => checking.run(check)}>
        确定
      </WideButton>
    </div>
  )
}

/** For whoever doesn't see the picture. The service takes a piece that is so near. */
const whereIs = (way: number) => (Math.abs(way) <= 3 ? '对上了' : way > 0 ? '缺口在右边' : '缺口在左边')

const passOf = (lotNumber: string, passToken: string): CaptchaPass => ({
  captcha_id: deployment.captchaId,
  captcha_output: 'stand-in',
  gen_time: String(Math.floor(Date.now() / 1000)),
  pass_token: passToken,
  lot_number: lotNumber,
})
