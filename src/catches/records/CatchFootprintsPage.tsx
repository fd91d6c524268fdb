/*
 * Shows the user's catch spots on a pinned map, with a summary and a list of cards below it. One
 * LoadState in the model feeds both the map and the list, so they show the same answer, and a tap
 * on a card opens the records of that spot.
 */
import { observer } from 'mobx-react-lite'
import { Page } from '../../common/controls/Page'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { EmbeddedMapView } from '../../map/EmbeddedMapView'
import { FirstCatchButton } from '../FirstCatchButton'
import { CatchFootprintsModel } from './CatchFootprintsModel'
import styles from './CatchFootprintsPage.module.css'
import { CatchSpotCard } from './CatchSpotCard'
import { type CatchFootprints, markersOf } from './catchSpots'

/** "钓点足迹": everywhere that the user has caught something. */
export const CatchFootprintsPage = observer(() => {
  const model = usePageModel(life => new CatchFootprintsModel(life))
  const { footprints } = model
  // The map's frame is there while the answer is still awaited and gets its map once there is a
  // value. Only the status 'failed' removes the frame.
  return (
    <Page
      title="钓点足迹"
      pinned={
        footprints.status !== 'failed' && (
          <div className={styles.map}>{footprints.value && <SpotsMap footprints={footprints.value} />}</div>
        )
      }
      onRefresh={footprints.refresh}
    >
      <LoadView state={footprints} shape="rows">
        {shown => (
          <>
            <Summary shown={shown} />
            {shown.spots.length === 0 && (
              <EmptyView text="暂无钓点记录">
                <FirstCatchButton label="记录渔获" />
              </EmptyView>
            )}
            <div className={styles.spots}>
              <LongList items={shown.spots}>
                {spot => <CatchSpotCard key={spot.id} spot={spot} onOpen={() => model.open(spot)} />}
              </LongList>
            </div>
          </>
        )}
      </LoadView>
    </Page>
  )
})

const SpotsMap = observer(({ footprints }: { footprints: CatchFootprints }) => {
  // Can be shorter than the list, or empty, as spots without a position are left out. With no
  // markers the map centres on the current location, with one it centres on that at zoom 10, and
  // from two on it is fitted to them.
  const markers = markersOf(footprints.spots)
  return (
    <EmbeddedMapView
      center={markers[0]?.position ?? currentLocation.position}
      zoom={10}
      markers={markers}
      iconStyle={{ iconSize: 0.2 }}
      fitToMarkers={markers.length > 1}
    />
  )
})

/**
 * The number of listed spots stands in for a missing total. The second line needs a top spot, and
 * its bar appears only between an address and an interval. An interval of 3.4 days reads 3, and
 * one of 0 is still shown because the test is for undefined.
 */
const Summary = ({ shown: { total, spots, top, daysBetween } }: { shown: CatchFootprints }) => (
  <div className={styles.summary}>
    <p className={styles.total}>
      已点亮<b>{total ?? spots.length}</b>个钓点！<span>每一次出击，都值得被记录！</span>
    </p>
    {top && (
      <p className={styles.top}>
        {top.address}
        {top.address && daysBetween !== undefined && <i>|</i>}
        {daysBetween !== undefined && (
          <>
            平均每<b>{daysBetween.toFixed(0)}</b>天出钓1次
          </>
        )}
      </p>
    )}
  </div>
)
