/*
 * Shows a tapped measurement in a sheet where it was tapped: its sign, name, style switches,
 * figures and three actions. The overlay holds which object is open and where; the outer component
 * observes that state, and closing the sheet goes back through the overlay. The figures come from
 * measurementOf, which prefers stored metrics to those computed from the points. Editing and
 * hiding are handed to the overlay, while deleting calls the store's action from here.
 */
import { EyeOff, SquarePen, Trash2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import {
  PlaceActions,
  PlaceChips,
  PlaceHead,
  PlaceSheet,
  PlaceValues,
} from '../../common/controls/placeSheet'
import { formatMoment } from '../../common/format'
import type { MapRenderer } from '../../map/MapRenderer'
import { MapSheet } from '../../map/MapSheet'
import type { MapObject } from '../mapObject'
import type { MeasureOverlay } from './MeasureOverlay'
import { MeasureSign } from './MeasureSign'
import { deleteMeasurement } from './measureActions'
import { resultText } from './measureMath'
import { kindNames, measurementOf } from './measureRecord'

/** What a tapped measurement says, and what to do with it. */
export const MeasureSheet = observer(
  ({ map, overlay: saved }: { map: MapRenderer; overlay: MeasureOverlay }) => (
    <MapSheet map={map} place={saved.opened && saved.tappedAt} onClose={saved.close}>
      {saved.opened && <Content object={saved.opened} saved={saved} />}
    </MapSheet>
  ),
)

function Content({ object, saved }: { object: MapObject; saved: MeasureOverlay }) {
  const measurement = measurementOf(object)
  // Markers and shapes with too few readable points give no measurement, and then the sheet has no
  // content.
  if (!measurement) return null
  const { kind, name, style, points } = measurement
  // The sheet closes before the question is asked, so a user who then refuses keeps the
  // measurement but has to tap it again.
  const deleteIt = () => {
    saved.close()
    void deleteMeasurement(object)
  }
  return (
    <PlaceSheet>
      <PlaceHead
        picture={<MeasureSign kind={kind} style={style} />}
        title={name}
        subtitle={`更新于 ${formatMoment(object.updatedAt || object.createdAt)}`}
      />
      {object.description && <p>{object.description}</p>}
      <PlaceChips>
        <span>{kindNames[kind]}</span>
        {style.showNameLabel && <span>显示名称</span>}
        {style.showAreaValue && <span>显示面积</span>}
        {style.showAboveBaseMap && <span>置于底图上方</span>}
      </PlaceChips>
      <PlaceValues
        values={{
          [kind === 'area' ? '面积' : '长度']: resultText(kind, measurement),
          点位数量: `${points.length} 个点位`,
          显示缩放: `${style.minDisplayZoom.toFixed(1)} ~ ${style.maxDisplayZoom.toFixed(1)}`,
          '层级 / 线宽': `${style.zIndex} / ${style.strokeWidth.toFixed(1)}`,
        }}
      />
      <PlaceActions
        actions={[
          { title: '编辑', icon: SquarePen, run: () => saved.edit(object) },
          { title: '隐藏', icon: EyeOff, run: () => saved.hide(object) },
          { title: '删除', icon: Trash2, run: deleteIt, look: 'danger' },
        ]}
      />
    </PlaceSheet>
  )
}
