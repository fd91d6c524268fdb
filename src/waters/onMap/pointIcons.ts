import { placePicture, placePictureNames } from '../placePictures'

/** Pixels; the layers draw most of them half as large again. */
const size = 20

/** Behind the number of catches at a place. */
const numCircle = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40" width="${size}" height="${size}">
    <circle cx="20" cy="20" r="20" fill="#F88E3D"/>
    <circle cx="20" cy="20" r="19" fill="none" stroke="#fff" stroke-width="2"/>
  </svg>`,
)}`

/** The pictures that the layers of waters and places name; nothing for another overlay's. */
export function pointIcon(name: string): string | undefined {
  if (name === 'numCircle') return numCircle
  return placePictureNames.includes(name) ? placePicture(name, size) : undefined
}
