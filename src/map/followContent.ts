import type { Map as Engine } from 'maplibre-gl'
import { autorun, reaction, runInAction } from 'mobx'
import { convertCoordinates, type Position } from '../common/coordinates'
import { appConfig } from '../store/appConfig'
import { isOverlay, layerAbove, layerDefinition, layerOrder, type OverlayLayerId } from './layerCatalogue'
import type { MapRenderer } from './MapRenderer'
import { sourceMaxZoom } from './mapSource'
import { providePictures } from './pictures'
import { RasterLayers } from './RasterLayers'
import { layerSpecification, textSize } from './styles/layerStyles'

/** Lets the engine show what the map declares and the map know where the camera is. Gives the way to end it. */
export function followContent(map: MapRenderer, engine: Engine): () => void {
  const stops = [followTiles(map, engine), followCamera(map, engine), awaitPicture(map, engine)]
  providePictures(engine, name => map.content.picture?.(name))
  map.use(engine)
  stops.push(followLayers(map, engine))
  return () => {
    map.use(undefined)
    for (const stop of stops) stop()
  }
}

/** The engine's own word for it, "load", may come before there is a base map. */
function awaitPicture(map: MapRenderer, engine: Engine) {
  const check = () => {
    if (!map.content.tiles().base || !engine.loaded()) return
    stop()
    performance.mark('map-complete')
    runInAction(() => {
      map.complete = true
    })
  }
  const stop = () => void engine.off('render', check)
  engine.on('render', check)
  return stop
}

function followTiles(map: MapRenderer, engine: Engine) {
  const rasters = new RasterLayers(engine)
  return autorun(() => {
    const { base, roads, history } = map.content.tiles()
    rasters.show('main-map-layer', base)
    rasters.show('road-network-layer', roads)
    rasters.show('history-image', history)
    engine.setMaxZoom(base && sourceMaxZoom(base))
    engine.setMinZoom(base?.zoomMin)
  })
}

/** Layers are added when they are first wanted and from then on only shown or hidden. */
function followLayers(map: MapRenderer, engine: Engine) {
  let shown: readonly OverlayLayerId[] = []
  let textScale = 1
  return autorun(() => {
    const wanted = map.content.layers()
    const { fontSizeScale } = appConfig.current
    for (const id of shown) {
      if (!wanted.includes(id)) engine.setLayoutProperty(id, 'visibility', 'none')
    }
    for (const id of wanted) {
      if (!engine.getLayer(id)) addLayer(engine, id, fontSizeScale)
      else if (!shown.includes(id)) engine.setLayoutProperty(id, 'visibility', 'visible')
    }
    if (fontSizeScale !== textScale) {
      for (const id of layerOrder.filter(isOverlay)) {
        const size = engine.getLayer(id) && textSize(id, fontSizeScale)
        if (size !== undefined) engine.setLayoutProperty(id, 'text-size', size)
      }
    }
    textScale = fontSizeScale
    shown = wanted
  })
}

function addLayer(engine: Engine, id: OverlayLayerId, textScale: number) {
  const { source } = layerDefinition(id)
  if (source && !engine.getSource(source)) {
    engine.addSource(source, { type: 'geojson', data: { type: 'FeatureCollection', features: [] } })
  }
  engine.addLayer(layerSpecification(id, textScale), layerAbove(id, engine.getLayersOrder()))
}

function followCamera(map: MapRenderer, engine: Engine) {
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
    map.moving = undefined
    map.region = { box: { west, south, east, north, system: map.system }, zoom: engine.getZoom() }
  }
  engine.on('movestart', event =>
    runInAction(() => {
      map.moving = event.originalEvent ? 'user' : 'app'
      if (event.originalEvent) map.movedByUser = true
    }),
  )
  engine.on('move', () => runInAction(read))
  engine.on('moveend', () => runInAction(rest))
  runInAction(() => {
    read()
    rest()
  })
  return reaction(
    () => map.system,
    system => {
      const { lng, lat } = convertCoordinates(ground, system)
      changingSystem = true
      engine.jumpTo({ center: [lng, lat] })
      changingSystem = false
    },
  )
}
