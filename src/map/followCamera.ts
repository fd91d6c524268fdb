import type { Map as Engine } from 'maplibre-gl'
import { reaction, runInAction } from 'mobx'
import { convertCoordinates, type Position } from '../base/coordinates'
import type { MapRenderer } from './MapRenderer'

/** Tells the map where the camera is, and keeps it over the same ground when the base map's system changes. */
export function followCamera(map: MapRenderer, engine: Engine) {
  // The map may have been sent elsewhere since the engine was made.
  const start = convertCoordinates(map.camera.center, map.system)
  engine.jumpTo({ center: [start.lng, start.lat], zoom: map.camera.zoom })

  /** Where the last move led. A change of base map starts from there, so that roundings do not add up. */
  let ground: Position = map.camera.center
  let changingSystem = false

  const read = () => {
    const { lat, lng } = engine.getCenter()
    const center = { lat, lng, system: map.system }
    if (!changingSystem) ground = center
    map.camera = { center, zoom: engine.getZoom(), bearing: engine.getBearing() }
  }
  const rest = () => {
    const [west, south, east, north] = engine.getBounds().toArray().flat() as [number, number, number, number]
    map.arrive({ box: { west, south, east, north, system: map.system }, zoom: engine.getZoom() })
  }
  engine.on('movestart', event => map.setOut(event.originalEvent ? 'user' : 'app'))
  engine.on('move', () => runInAction(read))
  engine.on('resize', map.flyOn)
  engine.on('moveend', event => runInAction(() => ('aside' in event ? map.arrive() : rest())))
  runInAction(() => {
    read()
    rest()
  })
  return reaction(
    () => map.system,
    system => {
      if (map.flyOn()) return
      const { lng, lat } = convertCoordinates(ground, system)
      changingSystem = true
      engine.jumpTo({ center: [lng, lat] })
      changingSystem = false
    },
  )
}
