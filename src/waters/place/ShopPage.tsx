/*
 * Loads a shop with the model factory that markets can use too, and lets PlacePage frame what
 * comes back. The detail arrives as the argument of the children function, while the name,
 * address, position and navigation are taken from the model. The reviews panel gets the whole
 * model, and the nearby shops get the place together with the model's position.
 */
import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { usePageModel } from '../../common/PageLife'
import { PhotoCarousel } from '../../media/PhotoCarousel'
import { PlaceInfoCard } from '../PlaceInfoCard'
import { PlacePage } from '../PlacePage'
import { type MapPlace, placePageTitle } from '../place'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { fetchShopAddressInfo } from './api'
import { NearbyShops } from './NearbyShops'
import { shopOrMarketModel } from './shopOrMarketModel'

/** A tackle shop: pictures, rating, the way there, what users say, and other shops. */
export const ShopPage = observer(({ place }: { place: MapPlace }) => {
  // The fetch function is what makes this the model of a shop: it decides the address asked and
  // the name under which the id is sent.
  const shop = usePageModel(shopOrMarketModel(place, fetchShopAddressInfo))
  return (
    <PlacePage
      place={shop}
      title={placePageTitle(place.placeType)}
      onRefresh={shop.loads.refresh}
      without={['follow']}
    >
      {detail => (
        <CardColumn>
          {detail.addressInfo && detail.addressInfo.picList.length > 0 && (
            <PhotoCarousel photos={detail.addressInfo.picList} addressOf={photo => photo} />
          )}
          <PlaceInfoCard
            place={{ ...detail, name: shop.name, address: shop.address ?? '暂无地址' }}
            onNavigate={shop.navigate}
          />
          <ReviewsPanel place={shop} most={3} />
          <NearbyShops place={place} position={shop.position} />
        </CardColumn>
      )}
    </PlacePage>
  )
})
