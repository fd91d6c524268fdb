/*
 * Draws the picture of a tab in one of two forms, outlined or filled, on a grid of 24 by 24 units
 * that grows with the font size. Both tables hold finished elements, made once when the module
 * loads, and the component only picks one by tab and state. The outlines that both forms need are
 * shared path strings, so a change to one shows in both.
 */
import type { ReactNode } from 'react'
import type { MainTab } from './mainTabs'

/** A spot of this orange marks the chosen tab. */
const warm = '#f07d4b'

/** Takes the colour of the label under it. */
export function TabIcon({ tab, active }: { tab: MainTab; active: boolean }) {
  return (
    <svg
      viewBox="0 0 24 24"
      width="1em"
      height="1em"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.6"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {active ? chosen[tab] : plain[tab]}
    </svg>
  )
}

const cloud = 'M7.2 19.5a4.2 4.2 0 0 1-.5-8.37 5.6 5.6 0 0 1 10.8 1.2 3.6 3.6 0 0 1-.3 7.17z'
const fish =
  'M2.5 12.5c2.3-4 5.7-6 9.4-6 3 0 5.3 1.3 7 3.2l2.6-2.2c-.7 3.3-.7 6.7 0 10l-2.6-2.2c-1.7 1.9-4 3.2-7 3.2-3.7 0-7.1-2-9.4-6z'
const hat = 'M4.8 9.3c1.9-.5 2.9-1.3 3.3-3 .5-2.2 1.5-3 3.9-3s3.4.8 3.9 3c.4 1.7 1.4 2.5 3.3 3z'
const shoulders = 'M4.3 20.7c.3-3.6 3.3-5.2 7.7-5.2s7.4 1.6 7.7 5.2z'
const box = 'M5.5 8h13a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2z'
const handle = 'M8.5 8V6.3a2 2 0 0 1 2-2h3a2 2 0 0 1 2 2V8'
const chart = 'M3.5 6.7 9 4.3l6 2.4 5.5-2.4v13L15 19.7l-6-2.4-5.5 2.4z'

/**
 * Pieces can be strung together to one path because each begins with an absolute `M`. A stroke of
 * length .01, as in the eye of the fish, shows as a dot thanks to the round line ends.
 */
const plain: Record<MainTab, ReactNode> = {
  map: <path d={`${chart}M9 4.3v13M15 6.7v13`} />,
  toolbox: <path d={`${box}${handle}M3.5 13h17M12 11.7v2.6`} />,
  weather: (
    <path d={`${cloud}M13.7 6.4a3.9 3.9 0 0 1 6.6 4.1M15 2.5l.3 1.3M20.7 4.3l-.9 1M22.6 9.5l-1.2-.1`} />
  ),
  fish: <path d={`${fish}M7.7 11.3v.01M12 9.7c1 1.7 1 3.9 0 5.6`} />,
  mine: <path d={`${hat}M8.3 9.5v.8a3.7 3.7 0 0 0 7.4 0v-.8${shoulders}`} />,
}

/**
 * Later shapes cover earlier ones, so their order matters. In the weather picture the cloud is
 * drawn twice over the sun: the white stroke of 3 reaches 1.5 units outwards, the second cloud's
 * own stroke of 1.6 covers 0.8 of them, and a white rim of 0.7 stays.
 */
const chosen: Record<MainTab, ReactNode> = {
  map: (
    <>
      <path d={chart} fill="currentColor" />
      <path d="M9 5.5v11M15 8v11" stroke="#fff" strokeWidth="1.2" opacity=".7" />
      <path
        d="M18 13.3c-1.3-2.2-4-3.6-4-6.4a4 4 0 0 1 8 0c0 2.8-2.7 4.2-4 6.4z"
        fill={warm}
        stroke="#fff"
        strokeWidth="1.4"
      />
    </>
  ),
  toolbox: (
    <>
      <path d={handle} />
      <path d={box} fill="currentColor" />
      <path d="M3.5 13h17" stroke="#fff" strokeWidth="1.2" />
      <path d="M12 11.8v2.4" stroke={warm} strokeWidth="3" />
    </>
  ),
  weather: (
    <>
      <circle cx="16.7" cy="8" r="4.2" fill={warm} stroke="none" />
      <path d={cloud} fill="currentColor" stroke="#fff" strokeWidth="3" paintOrder="stroke" />
      <path d={cloud} fill="currentColor" />
    </>
  ),
  fish: (
    <>
      <path d={fish} fill="currentColor" />
      <path d="M12 9.7c1 1.7 1 3.9 0 5.6" stroke="#fff" strokeWidth="1.2" />
      <circle cx="7.5" cy="11.5" r="1.3" fill={warm} stroke="none" />
    </>
  ),
  mine: (
    <>
      <path d={`M8.3 9v1.3a3.7 3.7 0 0 0 7.4 0V9z${shoulders}`} fill="currentColor" />
      <path d={hat} fill={warm} stroke={warm} />
    </>
  ),
}
