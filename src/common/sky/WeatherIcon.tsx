import { isSkycon, skyShortName } from '../../shared/sky/words'
import { skyPictures } from './skyPictures'

interface Props {
  /** A sky code; any other text gives the general weather picture. */
  code: string
  /** Side of the square in design units. */
  size: number
}

export function WeatherIcon({ code, size }: Props) {
  const side = `${size / 100}rem`
  return (
    <svg
      viewBox="0 0 48 48"
      fill="none"
      style={{ width: side, height: side, flexShrink: 0 }}
      role="img"
      aria-label={skyShortName(code) ?? '天气'}
    >
      {isSkycon(code) ? skyPictures[code] : unknownSky}
    </svg>
  )
}

const unknownSky = (
  <path
    d="M13 38a9 9 0 0 1 0-18 12 12 0 0 1 22.5 0A9 9 0 0 1 35 38z"
    stroke="var(--text-muted)"
    strokeWidth="3"
  />
)
