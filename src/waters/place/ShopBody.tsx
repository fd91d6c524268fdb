/*
 * Draws a shop whose detail its caller has already loaded. The name and address come from the
 * model and replace those of the detail, since they are spread in after it. The reviews appear
 * only when the model has some to show.
 */
import { observer } from 'mobx-react-lite'
import { PhotoCarousel } from '../../media/PhotoCarousel'
import { PlaceInfoCard } from '../PlaceInfoCard'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { NearbyShops } from './NearbyShops'
import type { PlaceDetailModel } from './PlaceDetailModel'
import type { PlaceDetail } from './placeDetail'

/** A tackle shop: pictures, rating, the way there, what users say, and other shops. */
export const ShopBody = observer(({ model, detail }: { model: PlaceDetailModel; detail: PlaceDetail }) => {
  // Without address info the list is empty, and then the carousel is left out.
  const photos = detail.addressInfo?.picList ?? []
  return (
    <>
      {photos.length > 0 && <PhotoCarousel photos={photos} />}
      <PlaceInfoCard
        place={{ ...detail, name: model.name, address: model.address ?? '暂无地址' }}
        onNavigate={model.navigate}
      />
      {model.reviews && <ReviewsPanel model={model.reviews} most={3} />}
      <NearbyShops place={model.place} position={model.position} />
    </>
  )
})
