import { clamp } from '../../base/numbers'
import fullMoon from './full-moon.webp'
import styles from './MoonPicture.module.css'

interface Props {
  /** Lit share of the disc, 0 to 1. */
  fraction: number
  /** Days since new moon: below half a month the moon waxes. */
  age: number
  /** Diameter in design units. */
  size: number
}

export function MoonPicture({ fraction, age, size }: Props) {
  const light = clamp(fraction, 0, 1)
  const shadow = moonShadow(fraction, age < 14.75)
  const side = `${size / 100}rem`
  return (
    <div className={styles.moon} style={{ width: side, height: side, boxShadow: glowOf(light, size) }}>
      <div className={styles.disc}>
        <img src={fullMoon} alt="" draggable={false} />
        {shadow && (
          <svg viewBox="-1 -1 2 2" className={size > 60 ? styles.soft : undefined}>
            <path d={shadow} />
          </svg>
        )}
      </div>
      <div className={styles.rim} style={{ opacity: light * 0.2 + 0.12 }} />
    </div>
  )
}

/** The unlit part of a disc of radius 1, as a path; none at full moon. A waxing moon is lit from the right. */
function moonShadow(fraction: number, waxing: boolean): string | undefined {
  if (fraction >= 0.99) return undefined
  if (fraction <= 0.01) return 'M0,-1.1A1.1,1.1 0 1 1 0,1.1A1.1,1.1 0 1 1 0,-1.1Z'
  const limb = waxing ? 0 : 1
  const terminator = fraction < 0.5 === waxing ? 0 : 1
  return `M0,-1A1,1 0 0 ${limb} 0,1A${Math.abs(1 - 2 * fraction)},1 0 0 ${terminator} 0,-1Z`
}

/** Two haloes that grow with the light. */
function glowOf(light: number, size: number): string {
  const strength = light * 0.45 + 0.05
  const spread = size * 0.04 * light
  const blur = size * 0.25 + size * 0.2 * light
  const halo = (opacity: number, width: number, reach: number) =>
    `0 0 ${width / 100}rem ${reach / 100}rem rgb(255 255 255 / ${opacity})`
  return `${halo(strength, blur, spread)}, ${halo(strength * 0.5, blur * 1.6, spread * 0.5)}`
}
