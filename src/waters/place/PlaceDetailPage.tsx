/*
 * Shows a place by means of one model made for the page's life. The header card and the buttons
 * draw straight from that model, while the server's answer reaches PlaceDetailData only through
 * LoadView. Only a bridge gives its id as the subject; for other kinds the subject is undefined.
 */
import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { placeKind } from '../../common/placeKind'
import { PlaceModel } from '../PlaceModel'
import { type MapPlace, placePageTitle } from '../place'
import { fetchSpotDetail, spotDetails } from '../spot/api'
import { withoutToday } from '../spot/spotDetail'
import { PlaceButtons, PlaceDetailData, PlaceHeaderCard } from './DetailBlocks'

/** Any place without a page of its own: what is known already, and the way there. Of bridges the server tells more. */
export const PlaceDetailPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(
    life =>
      new PlaceModel(life, place, {
        subject: place.placeType === placeKind.bridge ? place.id : undefined,
        load: signal => fetchSpotDetail(place, signal),
        known: spotDetails.known,
        withoutToday,
      }),
  )
  // The status also decides about refreshing: while the detail is idle the page gets no refresh
  // handler, and in other states it gets the model's own.
  const { detail } = model
  return (
    <Page
      title={placePageTitle(place.placeType)}
      onRefresh={detail.status === 'idle' ? undefined : model.refresh}
      bare
    >
      <CardColumn>
        <PlaceHeaderCard model={model} />
        <PlaceButtons model={model} />
        <LoadView state={detail}>{told => <PlaceDetailData detail={told} place={place} />}</LoadView>
      </CardColumn>
    </Page>
  )
})
