/*
 * Draws a map object as a row, with an icon for its type, its name, its kind, its last change and,
 * if asked for, its position. Without children the row carries a switch for visibility and a menu;
 * the contents page puts a checkbox there while selecting. What a tap on the row does is left to
 * onOpen.
 */
import { EllipsisVertical, Eye, EyeOff, Ruler, VectorSquare } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatMoment } from '../../common/format'
import { isVisible } from '../chosenObject'
import type { MapObject } from '../mapObject'
import { MarkerPinView } from '../markers/MarkerPinView'
import { markerStyleFromJson } from '../markers/markerStyle'
import { objectKindLabel, objectName } from '../objectNames'
import { ItemRow, RowButton } from './ItemRow'
import { showObjectActions, toggleVisibility } from './objectActions'

interface ObjectRowProps {
  object: MapObject
  onOpen: () => void
  withPosition?: boolean
  selected?: boolean
  disabled?: boolean
  /** In place of the switch and the menu. */
  children?: ReactNode
}

/**
 * `row` gathers onOpen, selected and disabled, which go on to ItemRow unchanged.
 */
export const ObjectRow = ({ object, withPosition, children, ...row }: ObjectRowProps) => {
  const { objectType, updatedAt, centroidLat, centroidLon } = object
  const details = [`${objectKindLabel[objectType]} · 更新于 ${formatMoment(updatedAt)}`]
  // Six decimals are about a tenth of a metre in latitude; 39.9 is written as 39.900000.
  if (withPosition) details.push(`WGS84: ${centroidLat.toFixed(6)}, ${centroidLon.toFixed(6)}`)
  return (
    <ItemRow icon={<ObjectIcon object={object} />} title={objectName(object)} details={details} {...row}>
      {children ?? <ObjectButtons object={object} />}
    </ItemRow>
  )
}

function ObjectButtons({ object }: { object: MapObject }) {
  const visible = isVisible(object)
  return (
    <>
      <RowButton
        label={visible ? '隐藏对象' : '显示对象'}
        on={visible}
        onTap={() => toggleVisibility(object)}
      >
        {visible ? <Eye /> : <EyeOff />}
      </RowButton>
      <RowButton label="对象操作" onTap={() => showObjectActions(object)}>
        <EllipsisVertical />
      </RowButton>
    </>
  )
}

/**
 * A marker is drawn in its own style; what is neither a marker nor a measured area gets the ruler.
 */
function ObjectIcon({ object }: { object: MapObject }) {
  if (object.objectType === 'marker') return <MarkerPinView style={markerStyleFromJson(object.style)} />
  return object.objectType === 'measure_area' ? <VectorSquare /> : <Ruler />
}
