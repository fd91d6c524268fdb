import { latLon } from '../../base/coordinates'
import { trueNow } from '../../net/serverClock'
import { deployment, forOwnServer } from '../../platform/deployment'
import { type CatchCall, writeFields } from '../../shared/catchFields'
import { cardStatus } from './cardAnswer'
import type { CatchDraft } from './catchDraft'

/** What both ways to send a catch tell. Others see its place only if the user has said so. */
const commonFields = (call: CatchCall, { place, fish, ...draft }: CatchDraft) => ({
  ...writeFields(call, { ...draft, fishTime: draft.fishTime ?? trueNow() }, deployment.ownServer),
  fishId: fish?.fishId,
  ...latLon(place?.position),
  address: place?.address ?? '',
  adCode: place?.adCode ?? '',
  adName: place?.district ?? '',
  provinceName: place?.province ?? '',
  cityCode: place?.cityCode ?? '',
  cityName: place?.city ?? '',
  ...forOwnServer({ edits: JSON.stringify(draft.edits) }),
})

/** Publishes a catch, or changes the published one that "id" names. */
export const formFields = (draft: CatchDraft) => ({
  ...commonFields('save', draft),
  ...(draft.catchId ? { id: draft.catchId } : forOwnServer({ draftId: draft.id })),
  fishList: draft.photos,
  provinceCode: draft.place?.provinceCode ?? '',
})

/** Makes a catch of a card, which goes back to the server as it came. */
export function cardFields(draft: CatchDraft) {
  const { isNamed, warning, ...card } = draft.card ?? {}
  return {
    ...card,
    status: cardStatus.named,
    ...commonFields('shareChat', draft),
    fishName: draft.fish?.fishName,
    fishImage: draft.fish?.fishImage,
    maxFishLength: draft.fish?.maximumLength,
    maximumWeight: draft.fish?.maximumWeight,
    ...forOwnServer({ draftId: draft.id }),
  }
}
