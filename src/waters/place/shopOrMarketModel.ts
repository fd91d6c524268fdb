import type { PageLife } from '../../common/PageLife'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'
import { placeDetails } from './api'
import type { PlaceDetail } from './placeDetail'

type Fetch = (place: MapPlace, signal: AbortSignal) => Promise<PlaceDetail>

/** Makes the model for the page of a shop or a market. */
export const shopOrMarketModel = (place: MapPlace, fetch: Fetch) => (life: PageLife) =>
  new PlaceModel(life, place, {
    subject: { placeType: place.placeType, id: place.id },
    load: signal => fetch(place, signal),
    known: placeDetails.known,
    withReviews: true,
  })
