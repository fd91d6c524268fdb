import type { Map as Engine, MapSourceDataEvent } from 'maplibre-gl'
import { autorun, reaction } from 'mobx'
import { sourceMaxZoom } from '../shared/mapSource'
import { userSettings } from '../store/userSettings'
import { letSignsFade } from './engineInsides'
import { layerSpecification, textSize } from './engineLayer'
import { followCamera } from './followCamera'
import type { MapRenderer } from './MapRenderer'
import { layerAbove, type MapLayer } from './mapLayer'
import { providePictures } from './pictures'
import { keepCoarseTiles } from './tiles/coarseTiles'
import { RasterLayers } from './tiles/RasterLayers'
import { tileServers } from './tiles/tileServers'

/** Lets the engine show what the map declares and the map know where the camera is. Gives the way to end it. */
export function followContent(map: MapRenderer, engine: Engine, rasters = new RasterLayers()): () => void {
  const stops = [
    followTiles(map, engine, rasters),
    followCamera(map, engine),
    awaitPicture(map, engine, rasters),
    reaction(
      () => tileServers.returns,
      () => rasters.reload(),
    ),
    reaction(
      () => map.lack,
      lack => rasters.setLack(lack),
      { fireImmediately: true },
    ),
    autorun(() => letSignsFade(engine, map.signsFade)),
    keepGround(map),
  ]
  providePictures(engine, name => map.content.picture?.(name))
  map.use(engine, rasters)
  stops.push(followLayers(map, engine))
  return () => {
    map.use()
    for (const stop of stops) stop()
  }
}

/**
 * Milliseconds. Waters and places are asked for only after the first tiles, so that those come quickly. That wait ends
 * when no tile has come for a while, or when it lasts too long.
 */
const longestGap = 4000
const longestHeadStart = 15_000
/** Milliseconds between the complete picture and the loading of waters and places. */
const firstSight = 150

/** Tells the map when its first picture has all tiles, and when data may be loaded. */
function awaitPicture(map: MapRenderer, engine: Engine, rasters: RasterLayers) {
  let gap: ReturnType<typeof setTimeout> | undefined
  let headStart: typeof gap
  const letDataCome = () => map.letDataCome()
  const awaitNext = () => {
    clearTimeout(gap)
    gap = setTimeout(letDataCome, longestGap)
  }
  const tileCame = ({ tile }: MapSourceDataEvent) => {
    if (tile && gap) awaitNext()
  }
  const check = () => {
    if (!map.content.tiles().base) return
    headStart ??= setTimeout(letDataCome, longestHeadStart)
    if (!gap) awaitNext()
    if (!rasters.loaded) return
    stop()
    gap = setTimeout(letDataCome, firstSight)
    performance.mark('map-complete')
    map.showPicture()
  }
  const stop = () => {
    engine.off('render', check)
    engine.off('sourcedata', tileCame)
    clearTimeout(gap)
    clearTimeout(headStart)
  }
  engine.on('render', check)
  engine.on('sourcedata', tileCame)
  return stop
}

/** Milliseconds after the first picture: by then the phone has fetched what the first screen shows. */
const groundDelay = 5000

const keepGround = (map: MapRenderer) =>
  reaction(
    () => map.complete && map.content.tiles().base,
    base => base && void keepCoarseTiles(base),
    { delay: groundDelay },
  )

function followTiles(map: MapRenderer, engine: Engine, rasters: RasterLayers) {
  engine.on('render', () => map.learnGap(rasters.lookForGaps()))
  engine.on('idle', () => {
    rasters.hideBelowHistory()
    map.settle()
  })
  return autorun(() => {
    const tiles = map.content.tiles()
    const { base } = tiles
    rasters.show(engine, tiles)
    engine.setMaxZoom(base && sourceMaxZoom(base))
    engine.setMinZoom(base?.zoomMin)
  })
}

/** Layers are added when they are first wanted and from then on only shown or hidden. */
function followLayers(map: MapRenderer, engine: Engine) {
  const added = new Map<string, MapLayer>()
  let shown: readonly MapLayer[] = []
  let textScale = 1
  return autorun(() => {
    const wanted = map.content.layers()
    const { fontSizeScale } = userSettings.current
    for (const layer of shown) {
      if (!wanted.includes(layer)) engine.setLayoutProperty(layer.id, 'visibility', 'none')
    }
    for (const layer of wanted) {
      if (!added.has(layer.id)) addLayer(engine, layer, fontSizeScale)
      else if (!shown.includes(layer)) engine.setLayoutProperty(layer.id, 'visibility', 'visible')
      added.set(layer.id, layer)
    }
    if (fontSizeScale !== textScale) {
      for (const layer of added.values()) {
        const size = textSize(layer, fontSizeScale)
        if (size !== undefined) engine.setLayoutProperty(layer.id, 'text-size', size)
      }
    }
    textScale = fontSizeScale
    shown = wanted
  })
}

function addLayer(engine: Engine, layer: MapLayer, textScale: number) {
  if (!engine.getSource(layer.source)) {
    engine.addSource(layer.source, { type: 'geojson', data: { type: 'FeatureCollection', features: [] } })
  }
  engine.addLayer(layerSpecification(layer, textScale), layerAbove(layer.order, engine))
}
