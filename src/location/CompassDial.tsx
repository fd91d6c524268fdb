import styles from './CompassDial.module.css'

const radius = 125
const ticks = Array.from({ length: 180 }, (_, index) => index * 2)
const cardinals = [
  { letter: '北', x: 0, y: -80 },
  { letter: '东', x: 80, y: 0 },
  { letter: '南', x: 0, y: 80 },
  { letter: '西', x: -80, y: 0 },
]

interface CompassDialProps {
  /** Whether there is a compass. Without one the card is pale; the spirit level works all the same. */
  turning: boolean
  /** Degrees clockwise from north, without a jump there. */
  rotation: number
  bubble: { x: number; y: number }
}

/** The card turns below a fixed mark; in its middle floats the bubble of a spirit level. */
export function CompassDial({ turning, rotation, bubble }: CompassDialProps) {
  return (
    <svg
      className={`${styles.dial} ${turning ? '' : styles.still}`}
      viewBox="-160 -160 320 320"
      role="img"
      aria-label="指南针"
    >
      <g className={styles.card} style={{ transform: `rotate(${-rotation}deg)` }}>
        {ticks.map(angle => (
          <Tick key={angle} angle={angle} />
        ))}
        <path className={styles.north} d={`M-5,${-radius}h10l-5,-12Z`} />
        <circle className={styles.ring} r={80} />
        {cardinals.map(({ letter, x, y }) => (
          <g key={letter} transform={`translate(${x} ${y})`}>
            <text className={styles.letter} style={{ transform: `rotate(${rotation}deg)` }}>
              {letter}
            </text>
          </g>
        ))}
      </g>
      <Level x={bubble.x} y={bubble.y} />
      <rect className={styles.mark} x={-1.5} y={-145} width={3} height={30} />
    </svg>
  )
}

function Tick({ angle }: { angle: number }) {
  const major = angle % 30 === 0
  return (
    <g transform={`rotate(${angle})`}>
      <line className={major ? styles.major : styles.minor} y1={-radius} y2={-radius + 10} />
      {major && (
        <text className={styles.degrees} y={-radius - 27}>
          {angle}
        </text>
      )}
    </g>
  )
}

/** The bubble's place counts from the left and the lower edge of a square of 100 units. */
const Level = ({ x, y }: { x: number; y: number }) => (
  <g transform="translate(-50 -50)">
    <circle className={styles.level} cx={50} cy={50} r={50} />
    <path className={styles.cross} d="M0,50h100M50,0v100" />
    <g className={styles.bubble} style={{ transform: `translate(${x + 25}px, ${75 - y}px)` }}>
      <circle r={25} />
      <path className={styles.cross} d="M-12.5,0h25M0,-12.5v25" />
    </g>
  </g>
)
