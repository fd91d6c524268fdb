/*
 * Chooses by kind how a place's model is made and how its answer is drawn, then hands both to one
 * generic page. GeneralPage creates the model, puts the dangers above the cards, and calls the
 * children function once LoadView has a detail to give. That function also receives the model, so
 * bridges and tide stations can combine the server's answer with the dangers.
 */
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { dayOf } from '../../base/chinaTime'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { runningTime } from '../../common/minuteClock'
import { type PageLife, usePageModel } from '../../common/PageLife'
import { DangerStrip } from '../../common/sky/DangerStrip'
import { isDangerousAt } from '../../common/sky/heed'
import { placeKind } from '../../shared/placeKind'
import { tidesUnder } from '../../tides/station/tideDetail'
import type { CommonDetail } from '../commonDetail'
import { PlaceModel } from '../PlaceModel'
import { type MapPlace, placePageTitle } from '../place'
import { fetchSpotDetail, spotDetails } from '../spot/api'
import { withoutToday } from '../spot/spotDetail'
import { spotNow } from '../spot/spotNow'
import { fetchShopAddressInfo } from './api'
import { BridgeFacts } from './BridgeFacts'
import { PlaceButtons, PlaceDetailData, PlaceHeaderCard } from './DetailBlocks'
import { ShopFacts } from './ShopFacts'
import { shopOrMarketModel } from './shopOrMarketModel'
import { stationTides } from './stationTides'
import { TideFacts } from './TideFacts'

/** The page for kinds without one of their own: what the map knows, the way there, and for some the server's answer. */
export function PlainPlacePage({ place }: { place: MapPlace }) {
  switch (place.placeType) {
    // The answer is not drawn as it came: spotNow first combines it with the dangers and the
    // running time, so what BridgeFacts shows depends on the moment of rendering.
    case placeKind.bridge:
      return (
        <GeneralPage make={bridge(place)} atWater>
          {(told, { dangers }) => (
            <BridgeFacts detail={spotNow(told, dangers, new Date(runningTime()))} place={place} />
          )}
        </GeneralPage>
      )
    // The dangers are applied to the tides for the day of the running time, and TideFacts gets the
    // combined result.
    case placeKind.tideStation:
      return (
        <GeneralPage make={stationTides(place)} atWater>
          {(told, { dangers }) => <TideFacts detail={tidesUnder(dangers, dayOf(runningTime()), told)} />}
        </GeneralPage>
      )
    case placeKind.shop:
      return (
        <GeneralPage make={shopOrMarketModel(place, fetchShopAddressInfo)}>
          {told => <ShopFacts detail={told} />}
        </GeneralPage>
      )
    // The children function gives null here, so inside LoadView only what PlaceDetailData itself
    // draws can appear.
    default:
      return <GeneralPage make={plainPlace(place)}>{() => null}</GeneralPage>
  }
}

/**
 * The place is bound first and usePageModel supplies the life later, which gives all factories
 * here the shape that make expects.
 */
const bridge = (place: MapPlace) => (life: PageLife) =>
  new PlaceModel(life, place, {
    subject: place.id,
    load: signal => fetchSpotDetail(place, signal),
    known: spotDetails.known,
    withoutToday,
  })

/**
 * There is nothing to ask the server: the subject is undefined, and load, if called, resolves to
 * an empty detail without a request.
 */
const plainPlace = (place: MapPlace) => (life: PageLife) =>
  new PlaceModel(life, place, { subject: undefined, load: async () => ({}) })

/**
 * Detail ties the two functions together: what the model loads must be what children draws, so a
 * shop's model with tide rows does not compile.
 */
interface GeneralPageProps<Detail extends CommonDetail> {
  make: (life: PageLife) => PlaceModel<Detail>
  /** People go there to fish: its dangers lead the page. */
  atWater?: boolean
  /** All that the server tells. */
  children: (detail: Detail, model: PlaceModel<Detail>) => ReactNode
}

/**
 * The cast keeps the wrapped component generic, so that Detail is inferred from make at each use
 * and types the arguments of children.
 */
const GeneralPage = observer(
  <Detail extends CommonDetail>({ make, atWater, children }: GeneralPageProps<Detail>) => {
    const model = usePageModel(make)
    const { detail, place } = model
    // Away from the water the list is empty for both the strip and the buttons' warning. Both use
    // this same list, so they can't disagree.
    const dangers = atWater ? model.dangers : []
    return (
      <Page
        title={placePageTitle(place.placeType)}
        onRefresh={detail.status === 'idle' ? undefined : model.loads.refresh}
        bare
      >
        <DangerStrip dangers={dangers} />
        <CardColumn>
          <PlaceHeaderCard model={model} />
          <PlaceButtons model={model} isDangerous={isDangerousAt(dangers, new Date(runningTime()))} />
          <LoadView state={detail}>
            {told => <PlaceDetailData detail={told}>{children(told, model)}</PlaceDetailData>}
          </LoadView>
        </CardColumn>
      </Page>
    )
  },
) as <Detail extends CommonDetail>(props: GeneralPageProps<Detail>) => ReactNode
