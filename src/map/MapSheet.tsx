import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import type { Position } from '../base/coordinates'
import { BottomSheet } from '../common/popups/BottomSheet'
import type { MapRenderer } from './MapRenderer'

interface MapSheetProps {
  map: MapRenderer
  /** The place that it is about; missing while it is closed. */
  place?: Position
  onClose: () => void
  children: ReactNode
}

/** A sheet about a place on the home map. It doesn't darken the map, which moves the place into sight above the sheet. */
export function MapSheet({ map, place, onClose, children }: MapSheetProps) {
  const [height, setHeight] = useState(0)
  const isOpen = place !== undefined
  const makeRoom = useEffectEvent(() => place && map.keepAboveSheet(place, height))
  useEffect(() => {
    if (isOpen && height > 0) return makeRoom()
  }, [isOpen, height])
  // While it closes it still shows its last content.
  const [shown, setShown] = useState(children)
  if (isOpen && shown !== children) setShown(children)
  return (
    <BottomSheet visible={isOpen} onClose={onClose} onOpen={setHeight} clear>
      {shown}
    </BottomSheet>
  )
}
