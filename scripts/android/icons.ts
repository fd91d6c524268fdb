import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createCanvas, loadImage } from '@napi-rs/canvas'

const logo = readFileSync(new URL('../../src/common/art/logo.svg', import.meta.url), 'utf8')
const seaEnds = logo.indexOf('/>', logo.indexOf('fill="url(#sea)"')) + 2

/** Android shows some two thirds of a layer, cut to the maker's own shape, and moves the layers a little apart. */
const layers = {
  ic_launcher_background: `${logo.slice(0, seaEnds)}</svg>`,
  ic_launcher_foreground: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-24 -24 144 144">${logo.slice(seaEnds)}`,
}

/** How many pixels a unit of length has on the phones of each kind. */
const densities = { mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 }

/** Draws the logo into the project's resources, in layers. */
export async function drawIcons(resources: string) {
  for (const [density, scale] of Object.entries(densities)) {
    const folder = `${resources}/mipmap-${density}`
    mkdirSync(folder, { recursive: true })
    for (const [name, svg] of Object.entries(layers)) {
      writeFileSync(`${folder}/${name}.png`, await draw(svg, 108 * scale))
    }
  }
}

async function draw(svg: string, size: number) {
  const canvas = createCanvas(size, size)
  const context = canvas.getContext('2d')
  const sized = svg.replace('<svg', `<svg width="${size}" height="${size}"`)
  context.drawImage(await loadImage(Buffer.from(sized)), 0, 0, size, size)
  return canvas.toBuffer('image/png')
}
