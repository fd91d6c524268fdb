import { useId } from 'react'

/** In hundredths of the picture's width, as are all lengths here. */
export const pieceWidth = 15

interface PuzzlePictureProps {
  gap: number
  height: number
  position: number
}

/** A bay with a boat; a piece of it stands aside and is to be pushed into its gap. */
export function PuzzlePicture({ gap, height, position }: PuzzlePictureProps) {
  const id = useId()
  const top = (height / 100) * 60
  const outline = `M${gap} ${top}h5.5a2.2 2.2 0 1 1 4 0h5.5v15h-15z`
  return (
    <svg viewBox="0 0 100 60" role="img" aria-label="拼图">
      <clipPath id={id}>
        <path d={outline} />
      </clipPath>
      <Bay />
      <path d={outline} fill="#0a2a3580" stroke="#ffffffcc" strokeWidth="0.4" />
      <g transform={`translate(${position - gap} 0)`}>
        <g clipPath={`url(#${id})`}>
          <Bay />
        </g>
        <path d={outline} fill="none" stroke="#ffffff" strokeWidth="0.7" />
      </g>
    </svg>
  )
}

const Bay = () => (
  <>
    <path d="M0 0h100v60H0z" fill="#f6c89f" />
    <path d="M0 14h100v30H0z" fill="#f9dcb8" />
    <circle cx="70" cy="20" r="7" fill="#fff3d6" />
    <path d="M0 34 14 20l9 7 12-14 17 21z" fill="#5f8f96" />
    <path d="M46 34l14-9 10 5 13-11 17 15z" fill="#7ba7a8" />
    <path d="M0 34h100v26H0z" fill="#2a6d80" />
    <path d="M0 40q6-3 12 0t12 0 12 0 12 0 12 0 12 0 12 0 12 0 12 0v20H0z" fill="#1f5a6c" />
    <path d="M0 50q7-3 14 0t14 0 14 0 14 0 14 0 14 0 14 0 14 0v10H0z" fill="#134857" />
    <path d="M34 40h20l-4 5H38z" fill="#b8682d" />
    <path d="M44 22v17h10zM42.5 26v13H35z" fill="#ffffff" />
  </>
)
