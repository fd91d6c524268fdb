/*
 * Shows a sheet in which a number is chosen with a slider or with two step buttons. ValueSlider
 * holds the value; both ways of changing it go through set, which clamps it to the range and
 * rounds it to two decimals. The caller hears of the value only through onConfirm, so leaving the
 * sheet otherwise drops it.
 */
import { Slider } from 'antd-mobile'
import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { clamp } from '../../base/numbers'
import { ValueWithUnit } from '../controls/ValueWithUnit'
import { WideButton } from '../controls/WideButton'
import { BottomSheet } from './BottomSheet'
import styles from './ValueSliderSheet.module.css'

interface ValueSliderProps {
  title: string
  unit: string
  /** The slider begins at 0. */
  maximum: number
  initialValue: number
  /**
   * Serves the slider and both buttons, and decides the decimals shown: two below 0.1, else one,
   * so 0.05 gives 1.25 and 0.5 gives 1.5. The unit 厘米 is shown in whole numbers whatever the step.
   */
  step: number
  onConfirm: (value: number, unit: string) => void
}

/** Asks for a length, a weight or a depth. */
export function ValueSliderSheet({
  visible,
  onClose,
  ...slider
}: ValueSliderProps & { visible: boolean; onClose: () => void }) {
  // BottomSheet destroys its content on closing, so the next opening starts from initialValue
  // again.
  return (
    <BottomSheet visible={visible} onClose={onClose} title={slider.title}>
      <ValueSlider {...slider} onClose={onClose} />
    </BottomSheet>
  )
}

function ValueSlider(props: ValueSliderProps & { onClose: () => void }) {
  const { title, unit, maximum, initialValue, step, onConfirm, onClose } = props
  // Clamped, as the start may lie outside the range: 120 with a maximum of 100 begins at 100.
  const [value, setValue] = useState(clamp(initialValue, 0, maximum))
  // Steps of a tenth add up to odd digits.
  const set = (chosen: number) => setValue(Number(clamp(chosen, 0, maximum).toFixed(2)))
  const confirm = () => {
    onConfirm(value, unit)
    onClose()
  }
  return (
    <div className={styles.content}>
      <div className={styles.figure}>
        <button type="button" aria-label="减少" disabled={value <= 0} onClick={() => set(value - step)}>
          <Minus />
        </button>
        <output className={styles.value}>
          <ValueWithUnit
            value={unit === '厘米' ? Math.floor(value) : value.toFixed(step < 0.1 ? 2 : 1)}
            unit={unit}
          />
        </output>
        <button type="button" aria-label="增加" disabled={value >= maximum} onClick={() => set(value + step)}>
          <Plus />
        </button>
      </div>
      <div className={styles.row}>
        <span>0{unit}</span>
        <Slider
          aria-label={title}
          className={styles.slider}
          max={maximum}
          step={step}
          value={value}
          onChange={chosen => set(Number(chosen))}
        />
        <span>
          {Math.trunc(maximum)}
          {unit}
        </span>
      </div>
      <WideButton onClick={confirm}>确定</WideButton>
    </div>
  )
}
