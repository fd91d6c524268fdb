/**
 * Draws a ring with four ticks and a dot in its middle, in a box of 100 by 100 that scales to its
 * parent's width.
 */
const ticks = 'M50 34.5V11M50 65.5V89M34.5 50H11M65.5 50H89'

/** Marks the very point that is aimed at; light and dark edges keep it visible on any ground. */
export function TargetReticle({ colour }: { colour: string }) {
  // SVG paints later shapes over earlier ones, so each outline goes from wide black over white to
  // narrow colour; in another order the wide strokes would cover the narrow.
  return (
    <svg viewBox="0 0 100 100" width="100%" fill="none" strokeLinecap="round" aria-hidden="true">
      <circle cx="50" cy="50" r="29" fill={colour} opacity=".16" style={{ filter: 'blur(6px)' }} />
      <path d={ticks} stroke="#000000" strokeOpacity=".5" strokeWidth="7" />
      <path d={ticks} stroke="#ffffff" strokeOpacity=".95" strokeWidth="5.8" />
      <path d={ticks} stroke={colour} strokeOpacity=".72" strokeWidth="2.6" />
      <circle cx="50" cy="50" r="12.5" stroke="#000000" strokeOpacity=".42" strokeWidth="2.4" />
      <circle cx="50" cy="50" r="12.5" stroke="#ffffff" strokeOpacity=".94" strokeWidth="1.45" />
      <circle cx="50" cy="50" r="12.5" stroke={colour} strokeOpacity=".75" strokeWidth=".9" />
      <circle cx="50" cy="50" r="4.3" fill="#ffffff" stroke="#000000" strokeOpacity=".35" strokeWidth=".95" />
    </svg>
  )
}
