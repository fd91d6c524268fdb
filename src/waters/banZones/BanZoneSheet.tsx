/*
 * Shows the sheet of a tapped ban zone with its type, province, present state and a notice of the
 * penalties. The state lives in the overlay: a tap sets the zone and the place together, and this
 * observer draws them. Closing clears only the zone, which is why the place is handed to MapSheet
 * only while there is a zone. Hiding the layer closes the sheet as well.
 */
import { Ban, EyeOff, TriangleAlert } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type BanZone, banZoneTypes } from '../../banZones/banZone'
import { dayOf } from '../../base/chinaTime'
import { WideButton } from '../../common/controls/WideButton'
import { dash } from '../../common/format'
import type { MapRenderer } from '../../map/MapRenderer'
import { MapSheet } from '../../map/MapSheet'
import { trueNow } from '../../net/serverClock'
import { seasonNotes } from '../../shared/season'
import type { BanZoneOverlay } from './BanZoneOverlay'
import styles from './BanZoneSheet.module.css'

/** What a tapped ban zone is, and what fishing there may cost. */
export const BanZoneSheet = observer(
  ({ map, overlay: zones }: { map: MapRenderer; overlay: BanZoneOverlay }) => (
    <MapSheet map={map} place={zones.shown && zones.tappedAt} onClose={zones.close}>
      {zones.shown && <Content zone={zones.shown} hide={zones.hide} close={zones.close} />}
    </MapSheet>
  ),
)

/**
 * Drawn only while a zone is shown, so the zone is never undefined here. The buttons call hide and
 * close as bare functions, without the overlay before the dot, so both must be bound to it.
 */
function Content({ zone, hide, close }: { zone: BanZone; hide: () => void; close: () => void }) {
  const { title, colour } = banZoneTypes[zone.typeCode]
  // A zone without a season gives an empty list. The state below is followed by until or, where
  // that is missing, by from; with neither, the filter drops the gap and no comma is left at the
  // end.
  const { until, from } = seasonNotes(zone.season ? [zone.season] : [], dayOf(trueNow()))
  return (
    <>
      <header className={styles.head}>
        <Ban />
        <div>
          <h2>{zone.name}</h2>
          <p>
            <span style={{ background: colour }}>{title}</span>
            {zone.province}
          </p>
        </div>
        <button type="button" onClick={hide}>
          <EyeOff />
          隐藏图层
        </button>
      </header>
      <section className={styles.notice}>
        <h3>
          <TriangleAlert />
          违规处罚提醒
        </h3>
        <p>根据《渔业法》第78条，在禁渔区/禁渔期违规垂钓可能面临：</p>
        <p>• 没收渔获物和渔具</p>
        <p>• 罚款最高5万元</p>
      </section>
      <dl className={styles.rows}>
        <dt>当前状态</dt>
        <dd className={zone.isCurrentlyBanned ? styles.banned : styles.free}>
          {[zone.isCurrentlyBanned ? '禁渔中' : '非禁渔期', until ?? from].filter(Boolean).join('，')}
        </dd>
        <dt>区域类型</dt>
        <dd>{title}</dd>
        <dt>所属省份</dt>
        <dd>{zone.province || dash}</dd>
      </dl>
      <WideButton className={styles.confirm} onClick={close}>
        知道了
      </WideButton>
      <p className={styles.disclaimer}>
        免责声明：本数据来源于各级渔业渔政部门公示信息，仅供参考。实际禁渔规定以当地渔政部门最新公告为准。钓鱼请遵守当地法律法规。
      </p>
    </>
  )
}
