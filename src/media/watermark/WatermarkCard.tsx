/*
 * Draws a laid-out stamp over a picture and lets the user drag it. The drawing uses pixels of the
 * photo and is scaled by the SVG's view box, while a transparent-to-layout handle in percentages
 * lies over the same area and takes the pointer. A drag is reported as a new place; the parent
 * must store it and pass down a new stamp for anything to move.
 */
import { Move } from 'lucide-react'
import { type PointerEvent, useRef } from 'react'
import logo from '../../common/art/logo.svg'
import { dragStamp, type Stamp, stampShades } from './stampLayout'
import styles from './WatermarkCard.module.css'
import type { WatermarkSettings } from './watermarkSettings'

interface Props {
  stamp: Stamp
  /** Missing where it stays in its place. */
  onDragged?: (place: Pick<WatermarkSettings, 'leftFraction' | 'bottomFraction'>) => void
}

/** The stamp on a picture that fills its parent, just as it will lie on the saved photo. */
export function WatermarkCard({ stamp, onDragged }: Props) {
  const { photo, left, top, width, height } = stamp
  // Percentages fit the handle to the picture at whatever size it is shown: 300 of 3000 pixels
  // gives "10%".
  const share = (length: number, whole: number) => `${(100 * length) / whole}%`
  return (
    <div className={styles.layer}>
      <svg viewBox={`0 0 ${photo.width} ${photo.height}`} aria-hidden="true">
        <StampDrawing stamp={stamp} />
      </svg>
      <Handle
        stamp={stamp}
        onDragged={onDragged}
        style={{
          left: share(left, photo.width),
          top: share(top, photo.height),
          width: share(width, photo.width),
          height: share(height, photo.height),
        }}
      />
    </div>
  )
}

/**
 * One shadow for each reach. As `em` follows the font size of each text, larger lines get wider
 * shadows.
 */
const shade = stampShades.map(reach => `drop-shadow(0 0 ${reach}em #000)`).join(' ')

/** In pixels of the photo. */
export const StampDrawing = ({ stamp: { texts, colour, logo: mark } }: { stamp: Stamp }) => (
  <g className={styles.drawing} fill={colour}>
    {texts.map(({ text, size, weight, left, baseline }) => (
      <text
        key={baseline}
        x={left}
        y={baseline}
        fontSize={size}
        fontWeight={weight}
        style={{ filter: shade }}
      >
        {text}
      </text>
    ))}
    {mark && <image href={logo} x={mark.left} y={mark.top} width={mark.side} height={mark.side} />}
  </g>
)

function Handle({ stamp, onDragged, style }: Props & { style: object }) {
  // Set only during a drag, with the pointer's first place and the stamp as it lay then. A ref
  // serves, since nothing drawn depends on it.
  const start = useRef<{ x: number; y: number; stamp: Stamp }>(undefined)
  const name = `水印：${stamp.texts.map(({ text }) => text).join('，')}`
  if (!onDragged) return <div className={styles.handle} style={style} role="img" aria-label={name} />
  const begin = (event: PointerEvent<HTMLElement>) => {
    // Keeps the drag going when the finger runs ahead of the handle.
    event.currentTarget.setPointerCapture(event.pointerId)
    start.current = { x: event.clientX, y: event.clientY, stamp }
  }
  const drag = ({ clientX, clientY, currentTarget }: PointerEvent<HTMLElement>) => {
    const from = start.current
    const shown = currentTarget.parentElement?.clientWidth
    // Moves without a press, such as a hovering mouse, end here, as does a parent without width,
    // by which the scale could not be divided.
    if (!from || !shown) return
    // Pixels of the photo for one on the screen: a photo 3000 wide shown at 375 gives 8, so a move
    // of 10 becomes 80.
    const scale = stamp.photo.width / shown
    // Measures from the stamp at the press, not the present one, which has moved already and would
    // count the way twice.
    onDragged(dragStamp(from.stamp, (clientX - from.x) * scale, (clientY - from.y) * scale))
  }
  const end = () => {
    start.current = undefined
  }
  // Tells a stamp in the top eighth of the photo, such as one at 400 of 4000, so that it can be
  // styled differently.
  const isHigh = stamp.top < stamp.photo.height / 8
  return (
    <div
      className={`${styles.handle} ${styles.movable} ${isHigh ? styles.high : ''}`}
      style={style}
      role="img"
      aria-label={name}
      onPointerDown={begin}
      onPointerMove={drag}
      onPointerUp={end}
      onPointerCancel={end}
    >
      <span className={styles.hint}>
        <Move />
        可拖拽
      </span>
    </div>
  )
}
