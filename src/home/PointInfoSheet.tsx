/*
 * Shows the sheet of a point pressed on the map: what it is called, how far away it is, what to
 * beware of, and the commands that can start there. The state belongs to LongPress: its `place`
 * opens the sheet, its `address` may come later, and `clear` closes it. The content is drawn at
 * once with filler text and again when the address arrives.
 */
import { observer } from 'mobx-react-lite'
import { closedWaters } from '../banZones/closedWaters'
import { PillTag } from '../common/controls/cards'
import {
  PlaceActions,
  PlaceChips,
  PlaceHead,
  PlaceNotice,
  PlaceSheet,
  PositionValues,
  SystemChip,
} from '../common/controls/placeSheet'
import { usePageLife } from '../common/PageLife'
import { fishingIndex } from '../fish/commands'
import { navigate } from '../location/commands'
import { DistanceFromUser } from '../location/DistanceFromUser'
import type { ReverseGeocodeResult } from '../location/placeNames'
import type { MapRenderer } from '../map/MapRenderer'
import { MapSheet } from '../map/MapSheet'
import { offeredOf } from '../navigation/command'
import { addMarker } from '../objects/commands'
import { MarkerPinView } from '../objects/markers/MarkerPinView'
import { newMarkerStyle } from '../objects/markers/markerStyle'
import { closedTag } from '../shared/season'
import { realtimeWeather } from '../weather/commands'
import { PlaceDangers } from '../weather/PlaceDangers'
import type { LongPress, PressedPlace } from './LongPress'

const searching = '正在查询位置…'
/**
 * Keeps a line at its full height when it has no text; an ordinary space would collapse and the
 * line with it.
 */
const noBreakSpace = '\u00a0'

/**
 * All of them are run with the same `start`, so a command added here has to manage with a page
 * life and a place.
 */
const commands = [navigate, realtimeWeather, fishingIndex, addMarker]

/**
 * `address` is missing until the query has answered, and whatever reads it needs a fallback.
 * `place` comes separately from `press` because the parent has already checked that there is one.
 */
interface ContentProps {
  press: LongPress
  place: PressedPlace
  address?: ReverseGeocodeResult
}

/** Where the pressed point is, and what to do there. */
export const PointInfoSheet = observer(({ map, press }: { map: MapRenderer; press: LongPress }) => (
  <MapSheet map={map} place={press.place?.mapPosition} onClose={press.clear}>
    {press.place && <Content press={press} place={press.place} address={press.address} />}
  </MapSheet>
))

const Content = observer(({ press, place, address }: ContentProps) => {
  const life = usePageLife()
  const { name, kind, position, isMapMiddle, markUser, doubt } = place
  const start = { life, place: { position, name: address?.city, address: address?.fullAddress, isMapMiddle } }
  const marker = newMarkerStyle()
  // The second line is there before the address is, so that the sheet does not grow.
  const [full, short] = address ? [address.fullAddress, address.shortAddress] : [noBreakSpace, searching]
  // The name of the place wins. `||` lets an empty name, too, fall through to the short address,
  // or to the searching text while there is none.
  const title = name || short
  // Takes the first line that the title does not already contain, so that nothing is said twice.
  // While the address is on its way, `full` is the no-break space, and the second line stays blank
  // for a named place as well. An empty line is contained in any title and is passed over.
  const subtitle = [full, short].find(line => !title.includes(line)) ?? noBreakSpace
  return (
    <PlaceSheet>
      {isMapMiddle && <PlaceNotice text="这是地图中心，不是您的位置" action="标记我的位置" run={markUser} />}
      {doubt && <PlaceNotice text={`定位不够准确，可能偏差${doubt}米`} />}
      <PlaceHead picture={<MarkerPinView style={marker} />} title={title} subtitle={subtitle} />
      <PlaceChips>
        {closedWaters.isClosed(position) ? (
          <PillTag warns>{closedTag}</PillTag>
        ) : (
          <span>{address?.fishingRule ?? (kind || `标为${marker.kind.name}`)}</span>
        )}
        <SystemChip />
        <DistanceFromUser position={position} />
      </PlaceChips>
      <PositionValues position={position} />
      <PlaceDangers position={position} />
      <PlaceActions
        actions={offeredOf(commands).map(command => ({
          title: command.titleAtPlace ?? command.title,
          icon: command.icon,
          look: command === addMarker ? 'main' : undefined,
          // The sheet is closed before the command starts. `start` was built while drawing, so the
          // command still has its place after `clear`.
          run: () => {
            press.clear()
            void command.run(start)
          },
        }))}
      />
    </PlaceSheet>
  )
})
