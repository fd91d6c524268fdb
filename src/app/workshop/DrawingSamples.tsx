/*
 * Shows the drawings that are made from a few properties: the arc of daylight, a route, a reticle,
 * a slanted end, marker pins and the overlay of the viewfinder. It keeps no state; the route comes
 * from fixed points and the pins from the app's own list of marker kinds.
 */
import { DaylightArc } from '../../common/drawings/DaylightArc'
import { RouteThumbnail } from '../../common/drawings/RouteThumbnail'
import { SlantedEnd } from '../../common/drawings/SlantedEnd'
import { TargetReticle } from '../../common/drawings/TargetReticle'
import { ViewfinderOverlay } from '../../common/drawings/ViewfinderOverlay'
import { MarkerPinView } from '../../objects/markers/MarkerPinView'
import { markerKinds } from '../../objects/markers/markerKind'
import { newMarkerStyle } from '../../objects/markers/markerStyle'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

/**
 * Longitude grows from point to point while latitude goes down and up in turn, so the line has
 * bends to show.
 */
const walk = [
  { lat: 24.435, lng: 118.08 },
  { lat: 24.433, lng: 118.086 },
  { lat: 24.438, lng: 118.09 },
  { lat: 24.436, lng: 118.098 },
  { lat: 24.442, lng: 118.104 },
]

export function DrawingSamples() {
  // The arc is seen at both ends, 0 and 1, and at 0.4 between them. A kind added to `markerKinds`
  // appears here by itself, with the style that `newMarkerStyle` gives it.
  return (
    <>
      <Sample name="DaylightArc">
        {[0, 0.4, 1].map(progress => (
          <div key={progress} className={styles.third}>
            <DaylightArc progress={progress} colour="#e08a00" />
          </div>
        ))}
      </Sample>
      <Sample name="RouteThumbnail, TargetReticle, SlantedEnd">
        <div className={styles.third}>
          <RouteThumbnail points={walk} width={108} height={80} />
        </div>
        <div className={styles.reticle}>
          <TargetReticle colour="#19b7a7" />
        </div>
        <SlantedEnd />
      </Sample>
      <Sample name="MarkerPinView">
        {markerKinds.map(kind => (
          <MarkerPinView key={kind.key} style={newMarkerStyle(kind)} />
        ))}
      </Sample>
      <Sample name="ViewfinderOverlay">
        <div className={styles.camera}>
          <ViewfinderOverlay />
        </div>
      </Sample>
    </>
  )
}
