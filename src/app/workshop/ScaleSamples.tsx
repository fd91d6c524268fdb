/*
 * Shows the sizes, radii, shadows and colours of the stylesheets, and a section heading. Names are
 * turned into `var(…)` in inline styles, so a changed value in the stylesheet shows here without a
 * change to this code.
 */
import { SectionHeading } from '../../common/controls/cards'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

/**
 * The name completes `--size-`, so `note` reads `--size-note`. The numbers in the texts are mere
 * words and must be changed by hand along with the stylesheet.
 */
const sizes: [name: string, use: string][] = [
  ['note', '旁注 12'],
  ['body', '正文 14'],
  ['lead', '名称与按钮 16'],
  ['title', '标题 20'],
  ['figure', '潮高 28'],
  ['hero', '4.85'],
]
/**
 * Radii and shadows are whole property names, unlike the sizes and inks, which get their prefix
 * later.
 */
const radii = ['--radius-small', '--radius', '--radius-large', '--round']
const shadows = ['--shadow-low', '--shadow-high']
const inks = ['primary', 'accent', 'secondary', 'tertiary', 'muted', 'success', 'warning', 'danger']
/**
 * Three of the inks are named as text colours: `muted` becomes `var(--text-muted)`, but `danger`
 * becomes `var(--danger)`.
 */
const inkOf = (name: string) =>
  `var(--${['secondary', 'tertiary', 'muted'].includes(name) ? `text-${name}` : name})`

/** The steps that everything is made of. */
export const ScaleSamples = () => (
  <>
    <Sample name="--size-note … --size-hero">
      <div className={styles.wide}>
        {sizes.map(([name, use]) => (
          <p key={name} style={{ fontSize: `var(--size-${name})` }}>
            {use}
          </p>
        ))}
      </div>
    </Sample>
    <Sample name="--radius…, --shadow…">
      {radii.map(name => (
        <div key={name} className={styles.step} style={{ borderRadius: `var(${name})` }} />
      ))}
      {shadows.map(name => (
        <div key={name} className={styles.step} style={{ boxShadow: `var(${name})` }} />
      ))}
    </Sample>
    <Sample name="palette.css">
      {inks.map(name => (
        <strong key={name} style={{ color: inkOf(name) }}>
          {name}
        </strong>
      ))}
    </Sample>
    <Sample name="SectionHeading">
      <SectionHeading title="核心功能" subtitle="标题下面的说明" />
    </Sample>
  </>
)
