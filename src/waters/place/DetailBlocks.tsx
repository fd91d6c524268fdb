/*
 * Supplies the blocks shared by place pages: a header with identity and coordinates, the action
 * buttons, and a frame around the details. The first two read from a `PlaceModel` while rendering
 * and, as observers, follow its observable changes. Actions go straight back to the model's
 * methods. The frame knows no model; it only looks at whether the detail object holds anything and
 * picks the children or a fallback card.
 */
import { Navigation, Phone, SquarePen, Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { convertCoordinates } from '../../base/coordinates'
import { LabelValueRow, PillTag, SoftCard } from '../../common/controls/cards'
import { IconLabel } from '../../common/controls/IconLabel'
import { WideButton } from '../../common/controls/WideButton'
import type { PlaceModel } from '../PlaceModel'
import { pointListIcon, pointTypeLabel } from '../place'
import { placePicture } from '../placePictures'
import styles from './DetailBlocks.module.css'

/**
 * Name, position and address come from the model, while kind, id, source and icon come from the
 * place it was opened with.
 */
export const PlaceHeaderCard = observer(({ model }: { model: PlaceModel }) => {
  const { place, name, position, address } = model
  const { placeType, id, source, icon } = place
  // The model's position is converted for display alone; the row is labelled WGS84, so printing
  // the unconverted numbers would point to another spot. Six decimals are about 0.1 m of latitude.
  const { lat, lng } = convertCoordinates(position, 'wgs84')
  return (
    <SoftCard className={styles.card}>
      <div className={styles.heading}>
        <img src={placePicture(pointListIcon(placeType, icon))} alt="" />
        <h2 className={styles.name}>{name}</h2>
      </div>
      <div className={styles.tags}>
        <PillTag>{pointTypeLabel(placeType)}</PillTag>
        <PillTag>ID: {id}</PillTag>
        <PillTag>来源: {sourceLabel(source)}</PillTag>
      </div>
      <LabelValueRow label="WGS84" value={`${lat.toFixed(6)}, ${lng.toFixed(6)}`} />
      {address && <LabelValueRow label="地址" value={address} />}
    </SoftCard>
  )
})

/**
 * Keys are the part of a source before its colon. A source without an entry here is shown as it
 * stands.
 */
const sourceLabels: Record<string, string> = { map: '地图', search: '搜索', favorite: '收藏' }
/**
 * "map:" with a layer gives 地图 and "favorite:page" gives 收藏, while "shop-nearby" has no colon and
 * no entry and stays "shop-nearby".
 */
const sourceLabel = (source: string) => sourceLabels[source.split(':')[0] ?? ''] ?? source

interface PlaceButtonsProps {
  /**
   * Its methods are passed on as bare handlers, so they must work without being called on the
   * model.
   */
  model: PlaceModel
  /** Nobody should set out for it now. */
  isDangerous: boolean
}

/**
 * Danger only takes the emphasis off the navigation button; it can still be pressed. The follow
 * button is disabled while a change is under way, and the phone button exists only when the model
 * has a phone text.
 */
export const PlaceButtons = observer(({ model, isDangerous }: PlaceButtonsProps) => (
  <SoftCard className={styles.card}>
    <div className={styles.pair}>
      <WideButton look={isDangerous ? 'outlined' : 'filled'} onClick={model.navigate}>
        <IconLabel icon={<Navigation />}>导航</IconLabel>
      </WideButton>
      <WideButton look="outlined" disabled={model.follow.busy} onClick={model.follow.followPlace}>
        <IconLabel icon={<Star fill={model.follow.followed ? 'currentColor' : 'none'} />}>
          {model.follow.label}
        </IconLabel>
      </WideButton>
    </div>
    <WideButton look="outlined" onClick={model.correct}>
      <IconLabel icon={<SquarePen />}>反馈</IconLabel>
    </WideButton>
    {model.phone && (
      <WideButton look="outlined" onClick={model.call}>
        <IconLabel icon={<Phone />}>电话联系</IconLabel>
      </WideButton>
    )}
  </SoftCard>
))

interface PlaceDetailDataProps {
  /** What the server tells beyond that. */
  detail: object
  children: ReactNode
}

/**
 * An object without keys, or with nothing but empty arrays, gives the fallback card: { tags: [] }
 * does, { rating: 4 } does not. A value that is not an array counts by its key being present,
 * whatever it holds.
 */
export const PlaceDetailData = ({ detail, children }: PlaceDetailDataProps) =>
  Object.values(detail).some(told => !Array.isArray(told) || told.length > 0) ? (
    <>
      <h2 className={styles.dataHeading}>接口详情数据</h2>
      {children}
    </>
  ) : (
    <SoftCard>当前类型暂未接入专属详情接口，已提供基础信息与导航。</SoftCard>
  )
