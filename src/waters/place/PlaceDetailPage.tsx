import { observer } from 'mobx-react-lite'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loadStateViews'
import { usePageModel } from '../../navigation/PageLife'
import { hasPlaceDetail } from '../api'
import { type MapPlace, placePageTitle } from '../place'
import { SpotBlocks } from '../spot/SpotBlocks'
import { PlaceActions, PlaceHeaderCard } from './DetailBlocks'
import { PlaceDetailModel } from './PlaceDetailModel'
import styles from './PlaceDetailPage.module.css'

/** What is known already, and the ways there, stand at once; the server's details follow. */
export const PlaceDetailPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new PlaceDetailModel(life, place))
  const asks = hasPlaceDetail(place)
  return (
    <Page title={placePageTitle(place.placeType)} onRefresh={asks ? () => model.detail.refresh() : undefined}>
      <div className={styles.blocks}>
        <PlaceHeaderCard model={model} />
        <PlaceActions model={model} />
        {asks && (
          <LoadView state={model.detail}>{detail => <SpotBlocks detail={detail} place={place} />}</LoadView>
        )}
      </div>
    </Page>
  )
})
