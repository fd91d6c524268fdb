import { yesNo } from '../base/readers'
import { LoadState } from '../common/loading/LoadState'
import type { PageLife } from '../common/PageLife'
import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'
import { deployment } from '../platform/deployment'

/** Whether anybody reads tickets. Until that is certain, the app promises nothing. */
export const supportStaff = (life: PageLife) =>
  new LoadState(life, async signal =>
    deployment.ownServer ? fetchData(apiGet('/v1/ticket/isStaffed', {}, { signal }), yesNo, '') : true,
  )
