/*
 * Draws a still shore scene as one SVG on a canvas of 375 by 812 units. The parts are painted in
 * the order in which they are listed, from the sky to the angler, and later ones hide the lower
 * edges of earlier ones, so another order gives another picture. Gradients are defined once at the
 * top, and the parts fill themselves by their ids. There is no state; what ties the parts together
 * is the ink table and a few coordinates that must agree across components, above all where the
 * fishing line joins rod and float.
 */
import { Wordmark } from './Wordmark'

const inks = { deep: '#0f3f4e', teal: '#2a6d80', warm: '#f7905f', foam: '#ffffff' }

/** Morning on the shore. Fills any screen from the top centre, so that the name is never cut. */
export function SplashView() {
  // With `slice` the larger of the two scales wins. A screen of 360 by 900 gives max(360/375,
  // 900/812) = 1.11, so about 25 units are lost on each side; a screen wider in proportion than
  // the canvas loses the bottom instead.
  return (
    <svg
      width="100%"
      height="100%"
      style={{ display: 'block' }}
      viewBox="0 0 375 812"
      preserveAspectRatio="xMidYMin slice"
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      role="img"
      aria-label="Ostrelle"
    >
      <defs>
        <Shades id="splash-sky" colours={['#a3d2d8', '#dcecea', '#feeedb']} />
        <Shades id="splash-sea" colours={['#b4d9d7', '#4f9da8', '#2a7383']} />
        <Shades id="splash-sand" colours={['#f7e3ca', '#ebcdac', '#dfb78e']} />
        <radialGradient id="splash-glow">
          <stop stopColor="#fff7e9" />
          <stop offset="1" stopColor="#fff7e9" stopOpacity="0" />
        </radialGradient>
      </defs>
      <Sky />
      <Sea />
      <Float />
      <Beach />
      <Angler />
      <path d="M210 460Q244 462 276 482" stroke={inks.foam} />
      <Wordmark x={99} y={96} width={178} />
      <text x="189" y="168" textAnchor="middle" fontSize="15" letterSpacing="3" fill={inks.teal}>
        掌握钓点，把握鱼情
      </text>
    </svg>
  )
}

/**
 * Runs from the top of the filled shape to its bottom. The stops lie at 0, 0.5 and 1, which holds
 * for exactly three colours, and they must differ because each is also the React key.
 */
function Shades({ id, colours }: { id: string; colours: [string, string, string] }) {
  return (
    <linearGradient id={id} x2="0" y2="1">
      {colours.map((colour, index) => (
        <stop key={colour} offset={index / 2} stopColor={colour} />
      ))}
    </linearGradient>
  )
}

/**
 * The sky reaches down to 386 and the sea begins at 384, so no gap shows between them. The sun's
 * lower edge, at 362 + 32 = 394, is hidden by the sea for the same reason.
 */
function Sky() {
  return (
    <>
      <path fill="url(#splash-sky)" d="M0 0h375v386H0z" />
      <circle cx="252" cy="362" r="130" fill="url(#splash-glow)" />
      <circle cx="252" cy="362" r="32" fill="#fbb184" />
      <path
        fill="#b5d5d6"
        d="M0 360c30-6 46-22 76-25 26-2 42 15 66 23 22 7 42 14 62 27H0zM296 385c14-14 28-24 47-25 12-1 22 4 32 6v19z"
      />
      <path
        fill="#84b7bd"
        d="M0 376c24-8 36-19 60-17 28 2 44 17 80 26H0zM272 385c22-4 36-16 58-17 18-1 32 6 45 7v10z"
      />
      <path
        stroke="#5d98a3"
        strokeWidth="1.6"
        d="M108 264c4-5 8-5 10 0 3-5 7-5 11-1M140 282c3-4 6-4 8 0 2-4 5-4 8-1M90 290c2-3 5-3 6 0 2-3 4-3 6-1"
      />
    </>
  )
}

function Sea() {
  return (
    <>
      <path fill="url(#splash-sea)" d="M0 384h375v428H0z" />
      <g stroke="#fff3e2" strokeWidth="3">
        <path opacity=".95" d="M226 392h52M238 402h30" />
        <path opacity=".65" d="M218 413h34M262 413h16M234 425h44" />
        <path opacity=".4" d="M242 439h22M220 439h10" />
      </g>
      <path fill="#3b8896" opacity=".5" d="M0 468c40-12 70-12 110-2s76 14 124 4 96-12 141 0v340H0z" />
      <path fill="#256c7b" opacity=".6" d="M0 536c50-12 84-6 126 4s92 8 134-2 80-8 115 2v270H0z" />
    </>
  )
}

/** The fishing float of the logo, on the water. */
function Float() {
  // The tip of the float is at 544 - 62 = 482, where the fishing line in `SplashView` ends. If
  // this group moves, that path has to follow.
  return (
    <g transform="translate(276 544)">
      <g stroke={inks.foam}>
        <ellipse rx="62" ry="17" strokeWidth="2" opacity=".25" />
        <ellipse rx="41" ry="11" strokeWidth="2.2" opacity=".45" />
        <ellipse rx="20" ry="5.5" strokeWidth="2.4" opacity=".9" />
      </g>
      <path d="M0-62v12" stroke={inks.warm} strokeWidth="4" />
      <path fill={inks.foam} d="M0 1c-7-12.5-20.5-20-20.5-33.5a20.5 20.5 0 0 1 41 0C20.5-19 7-11.5 0 1z" />
      <path fill={inks.warm} d="M-20.5-32.5a20.5 20.5 0 0 1 41 0c-10 5.5-31 5.5-41 0z" />
    </g>
  )
}

/**
 * Four layers, each starting a little lower than the last, leave strips of foam and darker sand
 * along the water's edge. Each shape closes at the canvas bottom: the last one's edge ends at 664,
 * and 664 + 148 = 812.
 */
function Beach() {
  return (
    <>
      <path fill={inks.foam} opacity=".35" d="M0 566c50-6 96-4 136 10s76 34 118 42 82 4 121 16v178H0z" />
      <path fill={inks.foam} opacity=".85" d="M0 576c46-6 90-4 130 9s76 36 120 45 86 4 125 16v166H0z" />
      <path fill="#d9b690" d="M0 582c46-6 88-3 127 10s76 36 122 45 86 5 126 16v159H0z" />
      <path fill="url(#splash-sand)" d="M0 592c46-6 84-3 122 10s78 37 125 46 88 5 128 16v148H0z" />
      <path
        fill="#ee8a5c"
        stroke="#ee8a5c"
        strokeWidth="3"
        d="m246 700 4 8 9 1-7 6 2 9-8-4-8 4 2-9-7-6 9-1z"
      />
    </>
  )
}

/**
 * The origin lies at the feet, so heights are negative. The rod's tip at 134, -137 lands on 210,
 * 460, where the fishing line starts. Strokes need their own `fill="none"`, or they would inherit
 * the group's fill.
 */
function Angler() {
  return (
    <g transform="translate(76 597)" fill={inks.deep}>
      <ellipse cx="12" cy="1" rx="34" ry="3.5" fill="#a97f57" opacity=".45" />
      <path d="M-9.5-44-11 0h8.5l2.5-34L5 0h8.5L10-44z" />
      <path d="M-12-66c0-8 4-13 12-13s12 5 12 13l-.8 26h-22.4z" />
      <circle cy="-84" r="8" />
      <path
        fill={inks.warm}
        d="M-14-88c3-1 4.5-2.5 5.5-5 1.5-6.5 3-8 8.5-8s7 1.5 8.5 8c1 2.5 2.5 4 5.5 5 1 .6.5 2-1 2H-13c-1.5 0-2-1.4-1-2z"
      />
      <path fill="none" stroke={inks.deep} strokeWidth="6.5" d="m6-70 10 13 14-5" />
      <path fill="none" stroke={inks.deep} strokeWidth="2.2" d="M16-52Q68-116 134-137" />
      <path fill={inks.teal} d="M34-13h17l-2 14H36z" />
      <path fill="none" stroke={inks.teal} strokeWidth="1.6" d="M34.5-13a8 8 0 0 1 16 0" />
    </g>
  )
}
