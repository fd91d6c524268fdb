/*
 * Shows one tool as a large card with a drawn fish behind its title and promise. The card does not
 * run the tool: a tap hands it to `onOpen`, and the caller decides what happens.
 */
import type { Command } from '../../navigation/command'
import styles from './FeaturedToolCard.module.css'

interface Props {
  tool: Command
  /** What it does for the user. */
  promise: string
  onOpen: (tool: Command) => void
}

export function FeaturedToolCard({ tool, promise, onOpen }: Props) {
  return (
    <button type="button" className={styles.card} onClick={() => onOpen(tool)}>
      <FishUnderWaves />
      <span className={styles.title}>{tool.title}</span>
      <span className={styles.promise}>{promise}</span>
    </button>
  )
}

/**
 * Both wave lines end at the right edge, x = 200, so a change to their start or length would leave
 * a gap or an overhang. The upper one starts at 20 and has five arcs of 36; the lower one starts
 * at 2, has the same five and a last piece of 18.
 */
function FishUnderWaves() {
  return (
    <svg className={styles.picture} viewBox="0 0 200 128" fill="none" aria-hidden="true">
      <g stroke="#fff" strokeWidth="2" strokeLinecap="round">
        <path opacity=".28" d="M20 26c12-9 24-9 36 0s24 9 36 0 24-9 36 0 24 9 36 0 24-9 36 0" />
        <path opacity=".16" d="M2 42c12-9 24-9 36 0s24 9 36 0 24-9 36 0 24 9 36 0 24-9 36 0 12 6 18 5" />
      </g>
      <path
        fill="#fff"
        opacity=".2"
        d="M62 84c16-21 38-30 62-28 18 2 31 10 41 20l21-15c-6 15-6 32 0 47l-21-15c-10 10-23 18-41 20-24 2-46-8-62-29z"
      />
      <path fill="#fff" opacity=".2" d="M104 58c8-9 20-13 33-12-3 6-3 10-1 14-10-4-21-5-32-2z" />
      <circle cx="86" cy="79" r="4" fill="#fff" opacity=".75" />
      <path d="M106 66c8 10 8 25 0 35" stroke="#fff" strokeWidth="2.5" strokeLinecap="round" opacity=".35" />
      <g stroke="#fff" strokeWidth="1.5" opacity=".4">
        <circle cx="46" cy="70" r="4" />
        <circle cx="36" cy="56" r="2.5" />
      </g>
    </svg>
  )
}
