import { LoadState } from '../../common/loading/LoadState'
import { makeModel } from '../../common/model'
import type { PageLife } from '../../navigation/PageLife'
import { fetchFishDetail, findLastFishDetail } from '../api'
import type { FishDetail } from '../fishDetail'

export class FishDictionaryModel {
  readonly detail: LoadState<FishDetail, string>

  constructor(life: PageLife, fishId: string) {
    this.detail = new LoadState<FishDetail, string>(life, (signal, id) => fetchFishDetail(id, signal), {
      subject: fishId,
      known: findLastFishDetail,
    })
    makeModel(this, { detail: false })
  }
}
