import { MapPin, MapPinPlus } from 'lucide-react'
import { showToast } from '../common/overlays/toast'
import { homeMap } from '../map/homeMap'
import type { Command } from '../navigation/command'
import { push } from '../navigation/stack'
import { mapObjectsOn } from './mapObjectStore'
import { markerEditorPage } from './pages'

/** At the middle of the home map. */
export const markPoint: Command = {
  kind: 'markPoint',
  title: '标点',
  icon: MapPin,
  colour: '#8b5cf6',
  run: () => homeMap.go(home => home.pressAt(home.map.camera.center)),
}

export const addMarker: Command = {
  kind: 'addMarker',
  title: '加标记',
  icon: MapPinPlus,
  colour: '#256275',
  async run({ place }) {
    if (!mapObjectsOn()) return showToast('标记功能暂不可用')
    if (place) await push(markerEditorPage, { position: place.position })
  },
}
