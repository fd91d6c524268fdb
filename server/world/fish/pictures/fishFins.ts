import { edges, length, n, steps, through, xOf } from './fishBody'
import type { Fin, FishLook } from './fishLook'

/** @param way -1 for a fin on the back, 1 for one below */
export function finPath(look: FishLook, fin: Fin, way: 1 | -1): string {
  const edge = (t: number) => (way < 0 ? edges(look, t).top + 4 : edges(look, t).bottom - 4)
  const foot = steps(fin.from, fin.to, 12).map(t => ({ x: xOf(t), y: edge(t) }))
  const rays = fin.spines ? 18 : 14
  const tips = steps(fin.from, fin.to, rays).map((t, i) => {
    const u = i / rays
    const outline = Math.sin(Math.PI * Math.min(1, u * 0.72 + 0.22)) ** 0.8 * (1 - u * 0.35)
    const comb = fin.spines && u < 0.6 && i % 2 === 1 ? 0.78 : 1
    const height = u === 0 ? 0 : fin.height * length * outline * comb
    return { x: xOf(t) + height * 0.42, y: edge(t) + way * height }
  })
  return `M${through([...foot, ...tips.reverse()])}Z`
}

/**
 * The upper half, in steps to the right (units) and up (shares of the spread); the lower half mirrors it.
 * `leave` bends the edge away from the body to the `tip`; `end` bends it back to the middle, which lies as far
 * right as its last number says.
 */
const tails = {
  forked: { leave: [30, 0.2, 60, 1], tip: [128, 1.12], end: [96, 0.3, 66] },
  sickle: { leave: [20, 0, 50, 1.1], tip: [130, 1.5], end: [50, 0.4, 42] },
  round: { leave: [40, 1.1, 84, 1.1], tip: [104, 0.6], end: [118, 0.3, 118] },
  straight: { leave: [30, 0.3, 70, 1], tip: [112, 0.98], end: [100, 0.3, 98] },
} as const

export function tailPath(look: FishLook): string {
  const { top, bottom } = edges(look, 1)
  const [x, y] = [xOf(1), (top + bottom) / 2]
  if (look.tail === 'thread')
    return `M${n(x - 12)} ${n(top)}Q${x + 60} ${n(y - 3)} ${x + 130} ${n(y + 8)}L${n(x - 12)} ${n(bottom)}Z`
  if (look.tail === 'shark')
    return `M${n(x - 12)} ${n(top)}Q${x + 70} ${n(y - 20)} ${x + 150} ${n(y - 96)}Q${x + 84} ${n(y + 6)} ${x + 44} ${n(y + 12)}L${x + 60} ${n(y + 62)}Q${x + 10} ${n(y + 40)} ${n(x - 12)} ${n(bottom)}Z`
  const { leave, tip, end } = tails[look.tail]
  const tall = look.depth * length
  const spread = Math.max(Math.min(62, tall * 0.6), tall * 0.36)
  const at = (right: number, up: number, half: 1 | -1) => `${n(x + right)} ${n(y - half * up * spread)}`
  const out = `C${at(leave[0], leave[1], 1)} ${at(leave[2], leave[3], 1)} ${at(tip[0], tip[1], 1)}`
  const inwards = `Q${at(end[0], end[1], 1)} ${at(end[2], 0, 1)}Q${at(end[0], end[1], -1)} ${at(tip[0], tip[1], -1)}`
  const back = `C${at(leave[2], leave[3], -1)} ${at(leave[0], leave[1], -1)} ${n(x - 12)} ${n(bottom)}Z`
  return `M${n(x - 12)} ${n(top)}${out}${inwards}${back}`
}
