import { MapPin, MapPinPlus, Spline, VectorSquare } from 'lucide-react'
import { showToast } from '../common/popups/toast'
import { homeMap } from '../map/homeMap'
import type { Command } from '../navigation/command'
import { chooseObject, isVisible } from './chosenObject'
import { newMarker, openMarkerEditor } from './markers/openMarkerEditor'
import { MeasureController } from './measure/MeasureController'
import type { MeasureKind } from './measure/measureMath'

/** Does what a long press at the middle of the home map would do. */
export const markPoint: Command = {
  kind: 'markPoint',
  title: '标点',
  icon: MapPin,
  colour: '#8b5cf6',
  run: () =>
    homeMap.go(home => {
      if (home.mode === 'measuring') showToast('测量进行中，暂不支持标点')
      else home.pressMiddle()
    }),
}

const measureWith = (kind: MeasureKind) => () =>
  homeMap.go(home => void home.overlay(MeasureController).start(kind))

export const measureDistance: Command = {
  kind: 'measureDistance',
  title: '测距离',
  icon: Spline,
  colour: '#f59e0b',
  run: measureWith('distance'),
}

export const measureArea: Command = {
  kind: 'measureArea',
  title: '测面积',
  icon: VectorSquare,
  colour: '#fb7185',
  run: measureWith('area'),
}

export const addMarker: Command = {
  kind: 'addMarker',
  title: '加标记',
  icon: MapPinPlus,
  colour: '#256275',
  async run({ place }) {
    const marker = place && (await openMarkerEditor(newMarker(place.position, place.isMapMiddle)))
    if (!marker || !isVisible(marker)) return
    // A chosen marker is seen even where others cover it, and while a track is recorded.
    homeMap.go(home => chooseObject(home, marker))
  },
}
