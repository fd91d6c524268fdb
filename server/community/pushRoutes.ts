import { PassThrough } from 'node:stream'
import { clamp } from '../../src/base/numbers'
import { serverCode } from '../../src/shared/serverCode'
import { refuse } from '../answers'
import { type ServerParts, tokenOf } from '../api'
import { regularly } from '../regularly'

/** Seconds between two signs of life. Each wakes the phone's radio, so the app asks for few. */
const pulses = { usual: 25, longest: 300 }

/** Of each user. Of one that a phone has lost the server hears only after minutes, so the newest ones stay. */
const mostLines = 10

interface Line {
  token: string
  stream: PassThrough
}

/**
 * Plays the push service: one long answer for each phone, a line of JSON for each message. An empty line is only a
 * sign of life.
 */
export function pushRoutes({ app, users, messages }: ServerParts) {
  const lines = new Map<number, Set<Line>>()

  /** A line ends with the login that opened it. */
  function isOpen({ token, stream }: Line): boolean {
    const holds = users.ofToken(token) !== undefined
    if (!holds) stream.end()
    return holds
  }

  function deliver(userId: number) {
    const open = [...(lines.get(userId) ?? [])].filter(isOpen)
    if (open.length === 0) return
    for (const { title, content } of messages.deliverWaiting(userId))
      for (const { stream } of open) stream.write(`${JSON.stringify({ title, content })}\n`)
  }
  messages.onNew(deliver)

  app.get<{ Querystring: { pulse?: string } }>('/push', (request, reply) => {
    const token = tokenOf(request)
    const { id } = users.ofToken(token) ?? refuse('请先登录', serverCode.loginNeeded)
    const line: Line = { token, stream: new PassThrough() }
    const own = lines.get(id) ?? new Set()
    lines.set(id, own.add(line))
    const [oldest] = own
    if (own.size > mostLines && oldest) {
      // Hundreds may come before its end is told.
      own.delete(oldest)
      oldest.stream.end()
    }
    const pulse = clamp(Number(request.query.pulse) || pulses.usual, pulses.usual, pulses.longest)
    const endBeat = regularly(pulse * 1000, () => {
      if (isOpen(line)) line.stream.write('\n')
    })
    line.stream.on('close', () => {
      endBeat()
      own.delete(line)
      if (own.size === 0) lines.delete(id)
    })
    line.stream.write('\n')
    deliver(id)
    return (
      reply
        .type('application/x-ndjson')
        .header('cache-control', 'no-store')
        // A proxy such as nginx would else collect messages until there are many.
        .header('x-accel-buffering', 'no')
        .send(line.stream)
    )
  })
}
