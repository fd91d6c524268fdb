import { fileURLToPath } from 'node:url'
import { GlobalFonts } from '@napi-rs/canvas'

/** For all that the server draws: a machine need not have Chinese letters of its own. */
const fonts = new URL(import.meta.resolve('@embedpdf/fonts-sc'))
for (const weight of ['Medium', 'Bold']) {
  const file = fileURLToPath(new URL(`../fonts/NotoSansHans-${weight}.otf`, fonts))
  GlobalFonts.registerFromPath(file, `Noto ${weight}`)
}

export const fontOf = (size: number, weight: 'Medium' | 'Bold' = 'Medium') => `${size}px "Noto ${weight}"`
