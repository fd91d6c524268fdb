import type { FastifyInstance } from 'fastify'
import { whyNotWritten } from '../../database'
import type { Stores } from '../../stores'
import { staffAnswer } from './staffAnswers'

/** So long the staff takes to read and write. */
const pause = 4000

/** The support staff of the sample world answers each ticket, also those that were written before a restart. */
export function keepAnswering(app: FastifyInstance, { users, tickets }: Stores) {
  // Others whom the operator has named answer for themselves.
  const staff = tickets.staff().find(id => users.find(id) && !users.proofOf(id))
  if (staff === undefined) return
  const timers = new Map<number, ReturnType<typeof setTimeout>>()

  function answer(ticketId: number) {
    timers.delete(ticketId)
    const ticket = tickets.find(ticketId, { id: staff! })
    if (!ticket || ticket.isCorrection) return
    const replies = tickets.repliesTo(ticketId)
    if (replies.at(-1)?.userId === staff) return
    try {
      const next = staffAnswer(ticket, replies)
      if (!next) return
      tickets.add({ parentId: ticketId, userId: staff!, content: next.content })
      if (next.isHandedOver) tickets.handOver(ticketId)
    } catch (error) {
      // On a full disk the ticket waits for the next start.
      if (!whyNotWritten(error)) throw error
    }
  }
  const answerSoon = (ticketId: number) => {
    clearTimeout(timers.get(ticketId))
    timers.set(ticketId, setTimeout(answer, pause, ticketId))
  }
  tickets.onAsked(answerSoon)
  for (const { id } of tickets.unanswered()) answerSoon(id)
  app.addHook('onClose', async () => {
    for (const timer of timers.values()) clearTimeout(timer)
  })
}
