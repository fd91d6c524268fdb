/*
 * Shows the fishing spots of a water as cards once the model has loaded them, or a notice if there
 * are none. Tapping a card hands its spot to the model, which opens the page of that spot.
 */
import { ChevronRight, MapPin } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { Photo } from '../../common/controls/PhotoTile'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { LoadView } from '../../common/loading/loadStateViews'
import { isClosed } from '../closedTag'
import type { HotSpot } from './areaCatches'
import styles from './HotSpotsTab.module.css'
import { NothingYet } from './NothingYet'
import type { TabProps } from './TabProps'

/**
 * The card gets a copy of the spot whose distance is dropped when the user's position is unknown,
 * while openSpot gets the spot as loaded. A spot may lack an id: its position in the list then
 * serves as key, and openSpot answers the tap with a toast instead of a page.
 */
export const HotSpotsTab = observer(({ model, water }: TabProps) => (
  <LoadView state={model.spots} shape="rows">
    {spots =>
      spots.length > 0 ? (
        <>
          <header className={styles.header}>
            <b>
              <MapPin />
              {spots.length}个精选钓点
            </b>
            <p>已为您标注最佳钓位，点击查看详情</p>
          </header>
          {spots.map((spot, place) => (
            <HotSpotCard
              key={spot.id ?? place}
              spot={{ ...spot, distance: model.place.userPosition && spot.distance }}
              onOpen={() => model.openSpot(spot)}
            />
          ))}
        </>
      ) : (
        <NothingYet closed={isClosed(water)} title="暂无钓点" hint="在地图上长按岸边，可以标记自己的钓点" />
      )
    }
  </LoadView>
))

/**
 * The whole card is one tap target, so the words at its foot need no handler of their own.
 */
const HotSpotCard = ({ spot, onOpen }: { spot: HotSpot; onOpen: () => void }) => {
  const { name, address, distance, species, tags, isHot, photo, sevenNum } = spot
  // At most three species and three tags are shown: five species and one tag make four chips. The
  // texts are the keys, so they should not repeat within a spot. With no catches in seven days the
  // count is left out, but the span around it is still drawn beside the link words.
  return (
    <SoftCard className={styles.card} onClick={onOpen}>
      <span className={styles.photo}>
        <Photo address={thumbnailUrl200(photo ?? '')} />
        {isHot && <span className={styles.hot}>🔥 热门</span>}
      </span>
      <span className={styles.about}>
        <span className={styles.name}>{name}</span>
        <span className={styles.address}>
          <span>{address ?? '位置信息'}</span>
          <Distance metres={distance} />
        </span>
        <span className={styles.chips}>
          {species.slice(0, 3).map(each => (
            <span key={each}>{each}</span>
          ))}
          {tags.slice(0, 3).map(each => (
            <span key={each} className={styles.tag}>
              {each}
            </span>
          ))}
        </span>
        <span className={styles.foot}>
          <span>
            {sevenNum > 0 && (
              <>
                近7日 <b>{sevenNum}</b> 次钓获
              </>
            )}
          </span>
          <span className={styles.more}>
            查看详情
            <ChevronRight />
          </span>
        </span>
      </span>
    </SoftCard>
  )
}
