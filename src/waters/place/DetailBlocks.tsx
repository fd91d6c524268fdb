import { Navigation, Phone, SquarePen, Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { LabelValueRow, PillTag, SoftCard } from '../../common/controls/cards'
import { IconLabel } from '../../common/controls/IconLabel'
import { WideButton } from '../../common/controls/WideButton'
import { type MapPlace, pointListIcon, pointTypeLabel } from '../place'
import { placePicture } from '../placePictures'
import { SpotBlocks } from '../spot/SpotBlocks'
import styles from './DetailBlocks.module.css'
import type { PlaceDetailModel } from './PlaceDetailModel'
import type { PlaceDetail } from './placeDetail'

export const PlaceHeaderCard = observer(({ model }: { model: PlaceDetailModel }) => {
  const { place, name, address, position } = model
  const { placeType, id, source, properties } = place
  return (
    <SoftCard className={styles.card}>
      <div className={styles.heading}>
        <img src={placePicture(pointListIcon(placeType, properties.icon))} alt="" />
        <h2 className={styles.name}>{name}</h2>
      </div>
      <div className={styles.tags}>
        <PillTag>{pointTypeLabel(placeType)}</PillTag>
        <PillTag>ID: {id}</PillTag>
        <PillTag>来源: {sourceLabel(source)}</PillTag>
      </div>
      <LabelValueRow label="GCJ02" value={`${position.lat.toFixed(6)}, ${position.lng.toFixed(6)}`} />
      {address && <LabelValueRow label="地址" value={address} />}
    </SoftCard>
  )
})

const sourceLabels: Record<string, string> = { map: '地图', search: '搜索', favorite: '收藏' }
const sourceLabel = (source: string) => sourceLabels[source.split(':')[0] ?? ''] ?? source

export const PlaceButtons = observer(({ model }: { model: PlaceDetailModel }) => (
  <SoftCard className={styles.card}>
    <div className={styles.pair}>
      <WideButton onClick={() => model.navigate()}>
        <IconLabel icon={<Navigation />}>导航</IconLabel>
      </WideButton>
      <WideButton look="outlined" disabled={model.follow.busy} onClick={() => model.follow.followPlace()}>
        <IconLabel icon={<Star fill={model.follow.followed ? 'currentColor' : 'none'} />}>
          {model.follow.label}
        </IconLabel>
      </WideButton>
    </div>
    <WideButton look="outlined" onClick={model.correct}>
      <IconLabel icon={<SquarePen />}>反馈</IconLabel>
    </WideButton>
    {model.phoneText && (
      <WideButton look="outlined" onClick={() => model.call()}>
        <IconLabel icon={<Phone />}>电话联系</IconLabel>
      </WideButton>
    )}
  </SoftCard>
))

/** What the server tells beyond that. */
export const PlaceDetailData = ({ place, detail }: { place: MapPlace; detail: PlaceDetail }) =>
  Object.keys(detail).length > 0 ? (
    <>
      <h2 className={styles.dataHeading}>接口详情数据</h2>
      <SpotBlocks detail={detail} place={place} />
    </>
  ) : (
    <SoftCard>当前类型暂未接入专属详情接口，已提供基础信息与导航。</SoftCard>
  )
