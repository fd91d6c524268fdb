import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { placeKind } from '../../common/placeKind'
import { hasPlaceDetail } from '../api'
import { PlaceActionBar } from '../PlaceActionBar'
import { type MapPlace, placePageTitle } from '../place'
import { PlaceButtons, PlaceDetailData, PlaceHeaderCard } from './DetailBlocks'
import { MarketBody } from './MarketBody'
import { PlaceDetailModel } from './PlaceDetailModel'
import type { PlaceDetail } from './placeDetail'
import { ShopBody } from './ShopBody'

/** These kinds look their own way; they have a bar below instead of buttons in between. */
const bodies: Record<number, ComponentType<{ model: PlaceDetailModel; detail: PlaceDetail }>> = {
  [placeKind.shop]: ShopBody,
  [placeKind.market]: MarketBody,
}

export const PlaceDetailPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new PlaceDetailModel(life, place))
  const Body = bodies[place.placeType]
  const bar = Body && (
    <PlaceActionBar
      onNavigate={() => model.navigate()}
      follow={place.placeType === placeKind.shop ? undefined : model.follow}
      onReview={model.review}
      onCorrect={model.correct}
      onCall={model.phoneText ? () => model.call() : undefined}
    />
  )
  return (
    <Page
      title={placePageTitle(place.placeType)}
      onRefresh={hasPlaceDetail(place) ? model.refresh : undefined}
      footer={bar}
      bare
    >
      {Body ? (
        <LoadView state={model.detail} retry={model.refresh}>
          {detail => (
            <CardColumn>
              <Body model={model} detail={detail} />
            </CardColumn>
          )}
        </LoadView>
      ) : (
        <PlainBody model={model} />
      )}
    </Page>
  )
})

/** What is known already, and the way there, stand at once; the server's details follow. */
const PlainBody = ({ model }: { model: PlaceDetailModel }) => (
  <CardColumn>
    <PlaceHeaderCard model={model} />
    <PlaceButtons model={model} />
    {hasPlaceDetail(model.place) && (
      <LoadView state={model.detail}>
        {detail => <PlaceDetailData detail={detail} place={model.place} />}
      </LoadView>
    )}
  </CardColumn>
)
