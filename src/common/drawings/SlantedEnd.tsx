/** How far a side that leans 15 degrees moves over its height of 24. */
const lean = 6.43

/** Closes a dark pill on its right with a leaning edge, which stands out over the box. */
export function SlantedEnd() {
  return (
    <svg
      viewBox="0 0 10 24"
      overflow="visible"
      style={{ width: '0.1rem', height: '0.24rem' }}
      aria-hidden="true"
    >
      <path fill="var(--accent)" d={`M0 0h10l${lean} 24h-10z`} />
    </svg>
  )
}
