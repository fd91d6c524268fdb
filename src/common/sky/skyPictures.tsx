/*
 * Holds one ready-made group of SVG shapes for each sky condition, put together from the parts in
 * `skyShapes`. The elements are made once, when the module loads, and looked up by key after that.
 * Within a group the order is the paint order: what comes later covers what comes before, so a sun
 * or moon is listed ahead of the cloud that hides part of it. There is no `<svg>` around the
 * groups, so whoever shows one has to supply it, with room for 48 by 48 units.
 */
import type { ReactNode } from 'react'
import type { Skycon } from '../../shared/sky/words'
import { Cloud, Dots, Drops, Flakes, Gusts, inks, Moon, Streaks, Sun } from './skyShapes'

/**
 * Shared by the rain, snow and sleet pictures, so moving it moves them all. Its base at 29 leaves
 * a gap above the drops, which start at 35: with half their stroke of 4.2 they reach up to 32.9.
 */
const rainCloud = <Cloud x={24} y={29} />
/**
 * Lies exactly where `rainCloud` does, so only the colour tells them apart. The lightning starts
 * at 22, above this base, and must follow the cloud to stay visible.
 */
const stormCloud = <Cloud x={24} y={29} colour={inks.darkCloud} />

/**
 * Each row is start, end and height. At size 0.72 the rays end near 32, just above a streak at 35,
 * whose upper edge is at 33; a higher row would run into them.
 */
const haze = (colour: string, rows: [number, number, number][]) => (
  <>
    <Sun x={24} y={17} size={0.72} colour={colour} />
    <Streaks rows={rows} colour={colour} />
  </>
)

/** More drops, flakes or streaks mean more of it; a dark cloud means a storm. */
export const skyPictures: Record<Skycon, ReactNode> = {
  CLEAR_DAY: <Sun x={24} y={24} />,
  CLEAR_NIGHT: <Moon x={24} y={24} size={1.1} />,
  PARTLY_CLOUDY_DAY: (
    <>
      <Sun x={32} y={17.5} size={0.74} turned />
      <Cloud x={21} y={41} size={0.94} />
    </>
  ),
  PARTLY_CLOUDY_NIGHT: (
    <>
      <Moon x={32} y={17} size={0.78} />
      <Cloud x={21} y={41} size={0.94} />
    </>
  ),
  CLOUDY: (
    <>
      <Cloud x={30} y={30} size={0.78} colour={inks.darkCloud} />
      <Cloud x={21} y={41} size={0.94} />
    </>
  ),
  LIGHT_HAZE: haze('#d9b067', [[8, 40, 39]]),
  MODERATE_HAZE: haze('#b98a45', [
    [6, 42, 35],
    [12, 36, 43],
  ]),
  HEAVY_HAZE: (
    <Streaks
      colour="#8a6437"
      rows={[
        [12, 38, 9],
        [5, 36, 19],
        [12, 43, 29],
        [8, 34, 39],
      ]}
    />
  ),
  LIGHT_RAIN: (
    <>
      {rainCloud}
      <Drops at={[25]} />
    </>
  ),
  MODERATE_RAIN: (
    <>
      {rainCloud}
      <Drops at={[19, 31]} />
    </>
  ),
  HEAVY_RAIN: (
    <>
      {rainCloud}
      <Drops at={[14, 25, 36]} />
    </>
  ),
  STORM_RAIN: (
    <>
      {stormCloud}
      <Drops at={[12, 20.5, 29, 37.5]} />
    </>
  ),
  FOG: (
    <>
      <Cloud x={24} y={27} size={0.92} />
      <Streaks
        colour="#8fa3b8"
        rows={[
          [7, 41, 34],
          [13, 35, 42],
        ]}
      />
    </>
  ),
  LIGHT_SNOW: (
    <>
      {rainCloud}
      <Flakes at={[[24, 39]]} />
    </>
  ),
  MODERATE_SNOW: (
    <>
      {rainCloud}
      <Flakes
        at={[
          [17, 38],
          [31, 38],
        ]}
      />
    </>
  ),
  HEAVY_SNOW: (
    <>
      {rainCloud}
      <Flakes
        at={[
          [11.5, 37],
          [24, 41],
          [36.5, 37],
        ]}
      />
    </>
  ),
  STORM_SNOW: (
    <>
      {stormCloud}
      <Flakes
        at={[
          [11.5, 37],
          [24, 41],
          [36.5, 37],
        ]}
      />
    </>
  ),
  DUST: (
    <>
      <Cloud x={24} y={29} colour="#d9b784" />
      <Dots
        colour={inks.sand}
        at={[
          [11, 36],
          [20, 41],
          [28, 35],
          [37, 40],
        ]}
      />
    </>
  ),
  SAND: (
    <>
      <Gusts colour={inks.sand} />
      <Dots
        colour={inks.sand}
        at={[
          [8, 37],
          [17, 41],
          [8, 9],
        ]}
      />
    </>
  ),
  WIND: <Gusts colour={inks.wind} />,
  THUNDER_SHOWER: (
    <>
      {stormCloud}
      <path
        d="M26 22l-9 12h6l-3 11 11-14h-6l4-9z"
        fill={inks.sun}
        stroke="#fff"
        strokeWidth="2"
        paintOrder="stroke"
      />
      <Drops at={[12.5, 37]} />
    </>
  ),
  HAIL: (
    <>
      {stormCloud}
      <Dots
        colour={inks.snow}
        radius={3.6}
        at={[
          [13, 36],
          [24, 41],
          [35, 36],
        ]}
      />
    </>
  ),
  SLEET: (
    <>
      {rainCloud}
      <Drops at={[16]} />
      <Flakes at={[[31, 39]]} />
    </>
  ),
}
