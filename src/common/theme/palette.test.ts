/*
 * Reads the colours out of the stylesheet itself and checks that texts keep a contrast of at least
 * 4.5 to the grounds they are listed with. Translucent colours are blended first, layer by layer,
 * because only the resulting colour has a luminance to compare.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const palette = Object.fromEntries(
  [...readFileSync(new URL('palette.css', import.meta.url), 'utf8').matchAll(/--([\w-]+): (#\w+);/g)].map(
    ([, name, colour]) => [name, colour],
  ),
)

/** Red, green, blue and opacity, all from 0 to 1. */
const channels = (name: string) =>
  [...(palette[name] ?? '').slice(1).padEnd(8, 'f').matchAll(/../g)].map(
    ([pair]) => Number.parseInt(pair, 16) / 255,
  )

const luminance = (colour: number[]) => {
  // Undoes the sRGB curve, since the weights below hold for linear light only.
  const [red = 0, green = 0, blue = 0] = colour.map(each =>
    each <= 0.03928 ? each / 12.92 : ((each + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

function laidOver(name: string, ground: number[]): number[] {
  const [red = 0, green = 0, blue = 0, opacity = 1] = channels(name)
  // Black at opacity 0.5 over white gives 0.5 in each channel.
  return [red, green, blue].map((each, index) => each * opacity + (ground[index] ?? 1) * (1 - opacity))
}

/** @param layers from the lowest up */
function contrast(text: string, ...layers: string[]): number {
  // White lies beneath the lowest layer.
  const ground = layers.reduce((below, layer) => laidOver(layer, below), [1, 1, 1])
  // The lighter one goes on top, whichever is the text, so the ratio is at least 1; black on white
  // gives 1.05 / 0.05 = 21.
  const [light = 0, dark = 0] = [luminance(laidOver(text, ground)), luminance(ground)].sort((a, b) => b - a)
  return (light + 0.05) / (dark + 0.05)
}

const onLight = ['text-primary', 'text-secondary', 'text-tertiary', 'text-muted', 'primary', 'accent']
const signals = ['success', 'warning', 'danger', 'chosen-tab']

test.each([
  ...onLight.flatMap(text => [
    [text, 'page-background'],
    [text, 'page-background', 'primary-soft'],
    [text, 'card-background', 'tile'],
  ]),
  ...signals.map(text => [text, 'page-background']),
  ...['on-dark', 'on-dark-soft', 'moonlight'].flatMap(text => [
    [text, 'primary'],
    [text, 'accent'],
  ]),
  ['on-dark', 'danger'],
])('%s can be read in the sun on %s %s', (text, ...ground) => {
  expect(contrast(text, ...ground.filter(Boolean))).toBeGreaterThanOrEqual(4.5)
})
