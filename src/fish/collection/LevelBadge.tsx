/** Light and dark colour of each level's medal, from stone to gold. */
const metals = [
  ['#8fa3aa', '#5d747c'],
  ['#d09a6a', '#94603a'],
  ['#7fcdb2', '#2f8a72'],
  ['#c9dbe6', '#7f9bb0'],
  ['#c3a6f0', '#7d5cc0'],
  ['#ffdf86', '#d19a23'],
] as const

/** A medal with a leaping fish, and a pearl for each level. */
export function LevelBadge({ level }: { level: number }) {
  // A level without an entry, such as 7, takes the stone colours of level 0. The pearls further
  // down go by the number itself: level 3 fills places 0, 1 and 2, and anything from 5 up fills
  // all five. They hang in an arc, the middle one lowest at y 129 and the outer ones at 118.6.
  const [light, dark] = metals[level] ?? metals[0]
  // Ids in an SVG are shared by the whole page, so badges of different levels need different ones
  // to keep their own gradient. Two badges of the same level share an id, but also the same
  // colours.
  const id = `medal${level}`
  return (
    <svg viewBox="0 0 150 150" role="img" aria-label={`${level}级`}>
      <defs>
        <linearGradient id={id} x2="1" y2="1">
          <stop stopColor={light} />
          <stop offset="1" stopColor={dark} />
        </linearGradient>
      </defs>
      <circle cx="75" cy="70" r="62" fill={light} opacity=".16" />
      <circle cx="75" cy="70" r="54" fill={`url(#${id})`} />
      <circle cx="75" cy="70" r="45" fill={dark} stroke="#fff" strokeOpacity=".5" strokeWidth="1.5" />
      <path
        fill="#fff"
        fillOpacity=".94"
        transform="rotate(-24 75 66)"
        d="M40 66c9-15 28-21 46-11 5 3 9 6 12 9l15-11c-3 9-3 17 0 26l-15-11c-3 3-7 6-12 9-18 10-37 4-46-11z"
      />
      <circle cx="54" cy="72" r="2.6" fill={dark} />
      <path
        d="M36 92c7-6 13-6 20 0s13 6 20 0 13-6 20 0 12 6 18 1"
        stroke="#fff"
        strokeOpacity=".8"
        strokeWidth="3"
        strokeLinecap="round"
        fill="none"
      />
      {[0, 1, 2, 3, 4].map(i => (
        <circle
          key={i}
          cx={39 + i * 18}
          cy={129 - Math.abs(i - 2) ** 2 * 2.6}
          r="6"
          fill={i < level ? '#fff' : '#0c303d'}
          stroke={light}
          strokeWidth="2"
        />
      ))}
    </svg>
  )
}
