import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { optionLists } from './options'

const fields = [
  'type',
  'title',
  'note',
  'sid',
  'options',
  'subType',
  'attach',
  'attach1',
  'attach2',
  'picList',
]
const longest = 2000

export function userReportRoutes({ api, userReports }: ServerParts) {
  api.post('/v1/report', { kind: 'report' }, ({ params, user }) => {
    if (!params.text('note')) refuse('请填写说明')
    const told = fields.map(name => [name, params.text(name)?.slice(0, longest)])
    userReports.add(Object.fromEntries(told.filter(([, value]) => value)), user, params.text('draftId'))
  })

  api.get(
    '/v1/plaza/optionList',
    { signedIn: true, admin: true },
    ({ params }) => optionLists[params.whole('type') ?? 0] ?? [],
  )
}
