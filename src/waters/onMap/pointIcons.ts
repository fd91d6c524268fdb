import { placePicture, placePictureNames } from '../placePictures'

/** Pixels; the layers draw most of them half as large again. */
const size = 20

/** The pictures that the layers of waters and places name, some with a number; nothing for another overlay's. */
export function pointIcon(name: string): string | undefined {
  const [sign = '', count] = name.split(' ')
  return placePictureNames.includes(sign) ? placePicture(sign, size, count) : undefined
}
