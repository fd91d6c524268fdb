/**
 * Checks the styles: sizes of text, radii, shadows and colours of text are steps of the palette
 * (src/common/theme/palette.css), so that pages look like one app and stay readable in the sun.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const theme = join(root, 'src/common/theme')
/** Logo and opening picture are drawings of their own. */
const brand = join(root, 'src/common/art')

interface Rule {
  /** What is looked for; its first group is the value. */
  pattern: RegExp
  /** Says what to use instead, or nothing when the value is fine. */
  judge: (value: string) => string | undefined
}

const steps = [12, 14, 16, 20, 28, 44]
const stepsOf = (kind: string) => `Take a step: ${kind}.`
const textSteps = stepsOf('var(--size-note), -body, -lead, -title, -figure or -hero')

const inStyles: Rule[] = [
  {
    pattern: /[\s;{]font(?:-size)?:\s*([^;}]+)/g,
    judge: value => (/\d(px|rem)/.test(value.replace(/^min\(var\(--size.*/, '')) ? textSteps : undefined),
  },
  {
    pattern: /[\s;{]border(?:-\w+)*-radius:\s*([^;}]+)/g,
    judge: value =>
      /\d(px|rem)/.test(value)
        ? stepsOf('var(--radius-small), var(--radius), var(--radius-large) or var(--round)')
        : undefined,
  },
  {
    // A ring around a thing (no offset, no blur) is no shadow.
    pattern: /[\s;{]box-shadow:\s*([^;}]+)/g,
    judge: value =>
      /^(none|var\(|inset|0 0 0 )/.test(value)
        ? undefined
        : stepsOf('var(--shadow-low) or var(--shadow-high)'),
  },
  {
    pattern: /[\s;{]color:\s*([^;}]+)/g,
    judge: value =>
      /#|rgb/.test(value)
        ? "Take a text colour of the palette, whose contrast is tested, or name the drawing's own colour in a custom property."
        : undefined,
  },
]

const inCode: Rule[] = [
  {
    pattern: /(?:fontSize[:=]|chartTextSize\(|'text-size':|'labelFontSize',)\s*[{'"]*(\d+(?:\.\d+)?)/g,
    judge: value =>
      steps.includes(Number(value)) ? undefined : `Text in drawings has the same steps: ${steps.join(', ')}.`,
  },
]

function* findings(file: string, rules: Rule[]) {
  const text = readFileSync(file, 'utf8')
  for (const { pattern, judge } of rules) {
    for (const found of text.matchAll(pattern)) {
      const advice = judge(found[1] ?? '')
      const line = text.slice(0, found.index + 1).split('\n').length
      if (advice)
        yield `${relative(root, file)}:${line} has "${found[0].trim().replace(/\s+/g, ' ')}". ${advice}`
    }
  }
}

const files = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' })
  .map(file => join(root, 'src', file))
  .filter(file => !file.startsWith(theme) && !file.startsWith(brand) && !/\.test\.tsx?$/.test(file))
const complaints = files.flatMap(file => [
  ...(file.endsWith('.css') ? findings(file, inStyles) : []),
  ...(/\.tsx?$/.test(file) ? findings(file, inCode) : []),
])

for (const complaint of complaints) console.error(`✗ ${complaint}`)
if (complaints.length > 0) process.exit(1)
console.log('Texts, corners and shadows are steps of the scale.')
