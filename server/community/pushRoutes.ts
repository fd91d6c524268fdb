import { PassThrough } from 'node:stream'
import { refuse } from '../answers'
import type { ServerParts } from '../api'

/** Proves to both sides that the line still holds. */
const pulse = 25_000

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
  const openLines = (userId: number) =>
    [...(lines.get(userId) ?? [])].filter(({ token, stream }) => {
      const holds = users.ofToken(token)?.id === userId
      if (!holds) stream.end()
      return holds
    })

  function deliver(userId: number) {
    const open = openLines(userId)
    if (open.length === 0) return
    for (const { title, content } of messages.deliverWaiting(userId))
      for (const { stream } of open) stream.write(`${JSON.stringify({ title, content })}\n`)
  }
  messages.onNew(deliver)

  app.get('/push', (request, reply) => {
    const token = String(request.headers['x-token'] ?? '')
    const { id } = users.ofToken(token) ?? refuse('请先登录', 401)
    const line: Line = { token, stream: new PassThrough() }
    const own = lines.get(id) ?? new Set()
    lines.set(id, own.add(line))
    line.stream.on('close', () => {
      own.delete(line)
      if (own.size === 0) lines.delete(id)
    })
    line.stream.write('\n')
    deliver(id)
    return reply.type('application/x-ndjson').header('cache-control', 'no-store').send(line.stream)
  })

  const beat = setInterval(() => {
    for (const userId of lines.keys()) for (const { stream } of openLines(userId)) stream.write('\n')
  }, pulse)
  app.addHook('preClose', async () => clearInterval(beat))
}
