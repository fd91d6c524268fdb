import { latLon } from '../../base/coordinates'
import { trueNow } from '../../net/serverClock'
import { forOwnServer } from '../../platform/deployment'
import { cardStatus } from './cardAnswer'
import type { CatchDraft } from './catchDraft'

/** What both ways to send a catch tell. Others see its place only if the user has said so. */
const commonFields = ({ place, fish, ...draft }: CatchDraft) => ({
  fishTime: Math.round(draft.fishTime ?? trueNow()),
  fishId: fish?.fishId,
  content: draft.content,
  fishLength: draft.fishLength,
  fishWeight: draft.fishWeight,
  addressOpen: draft.showLocation ? 1 : 0,
  ...latLon(place?.position),
  address: place?.address ?? '',
  adCode: place?.adCode ?? '',
  adName: place?.district ?? '',
  provinceName: place?.province ?? '',
  cityCode: place?.cityCode ?? '',
  cityName: place?.city ?? '',
  release: draft.isReleased ? 1 : 0,
  shareFriends: draft.isShared ? 1 : 0,
  ...forOwnServer({ edits: JSON.stringify(draft.edits) }),
})

/** Publishes a catch, or changes the published one that "id" names. */
export const formFields = (draft: CatchDraft) => ({
  ...commonFields(draft),
  ...(draft.catchId ? { id: draft.catchId } : forOwnServer({ draftId: draft.id })),
  fishList: draft.photos,
  provinceCode: draft.place?.provinceCode ?? '',
  waterDepth: draft.waterDepth,
  ...forOwnServer({
    recognised: draft.isFishGuessed ? 1 : 0,
    fishLengthEs: draft.fishLengthEs,
    fishWeightEs: draft.fishWeightEs,
  }),
})

/** Makes a catch of a card, which goes back to the server as it came. */
export function cardFields(draft: CatchDraft) {
  const { isNamed, warning, ...card } = draft.card ?? {}
  return {
    ...card,
    status: cardStatus.named,
    ...commonFields(draft),
    fishName: draft.fish?.fishName,
    fishImage: draft.fish?.fishImage,
    fishLengthEs: draft.fishLengthEs,
    fishWeightEs: draft.fishWeightEs,
    maxFishLength: draft.fish?.maximumLength,
    maximumWeight: draft.fish?.maximumWeight,
    ...forOwnServer({ draftId: draft.id }),
  }
}
