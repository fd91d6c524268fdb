/*
 * Takes corrections from users and guests as tickets for the staff, and gives administrators the
 * lists of options.
 */
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { readCorrection } from './correction'
import { optionLists } from './options'
import { nobody } from './tickets'

export function userReportRoutes({ api, tickets }: ServerParts) {
  api.post('/v1/report', ({ params, user }) => {
    if (!params.text('note')) refuse('请填写说明')
    // Answers to a guest's ticket are kept, but make no message.
    const userId = user?.id ?? nobody
    tickets.add({ userId, isCorrection: true, ...readCorrection(params), draftId: params.text('draftId') })
  })

  // An unknown type gets an empty list.
  api.get(
    '/v1/plaza/optionList',
    { signedIn: true, admin: true },
    ({ params }) => optionLists[params.whole('type') ?? 0] ?? [],
  )
}
