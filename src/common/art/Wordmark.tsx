interface Props {
  /** Inside another drawing: the place of its upper left corner, and its width there. */
  x?: number
  y?: number
  width?: number
  className?: string
}

/** The product's name in the letters of the brand. */
export function Wordmark({ x, y, width = 184, className }: Props) {
  return (
    <svg
      x={x}
      y={y}
      width={width}
      height={(width * 40) / 184}
      className={className}
      viewBox="-3 -37 184 40"
      fill="none"
      stroke="var(--primary)"
      strokeWidth="5.2"
      strokeLinecap="round"
      strokeLinejoin="round"
      role="img"
      aria-label="Ostrelle"
    >
      <path d={letters.join('')} />
    </svg>
  )
}

const letters = [
  'M16.5-33a16.5 16.5 0 1 0 .01 0z',
  'M57-16.8c-1.2-2.7-3.7-4-6.5-4-3.5 0-6.3 1.8-6.3 4.9 0 6.8 13.6 3.6 13.6 10.3 0 3.6-3.2 5.6-7 5.6-3.3 0-6-1.5-7.2-4.3',
  'M70-30v23c0 4.5 2 7 6.5 7M64.5-20.5h12',
  'M87.5-20.5V0M87.5-11.5c0-5.5 3.5-9 9-9',
  'M103.5-10.5h20a10.3 10.5 0 1 0-3.3 7.7',
  'M135-34V0',
  'M147-34V0',
  'M158-10.5h20a10.3 10.5 0 1 0-3.3 7.7',
]
