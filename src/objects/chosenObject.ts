import { reaction } from 'mobx'
import { orElse, yesNo } from '../base/readers'
import type { HomeMap } from '../map/mapOverlay'
import type { MapObject } from './mapObject'
import { mapObjects } from './mapObjectStore'

/** What the map's selection calls the user's own markers and measurements. */
const ownObject = 'ownObject'

type Home = Pick<HomeMap, 'selection'>

/** The marker or measurement that stands out on the map. It is drawn even if it was hidden when it was chosen. */
export function chosenObject({ selection }: Home): MapObject | undefined {
  const id = selection.idOf(ownObject)
  return id === undefined ? undefined : mapObjects.findLive(id)
}

export const chooseObject = ({ selection }: Home, { id }: MapObject) => selection.select(ownObject, id)

export function letGoOf({ selection }: Home, { id }: MapObject) {
  if (selection.includes(ownObject, id)) selection.clear()
}

/** Whether it may show on the map, which holds until the user hides it. */
export const isVisible = ({ style }: MapObject) => orElse(yesNo, true)(style.visibleOnMap)!

/** The rest of its look stays, also what has changed since it was listed. */
export const setVisible = ({ id }: MapObject, visibleOnMap: boolean) =>
  mapObjects.change(id, { style: { ...mapObjects.findLive(id)?.style, visibleOnMap } })

/** A chosen object is drawn even if it is hidden. One that the user hides while it is chosen must go all the same. */
export function letGoOfHidden(home: HomeMap) {
  const follow = reaction(
    () => chosenObject(home),
    (now, before) => {
      if (now && now.id === before?.id && isVisible(before) && !isVisible(now)) letGoOf(home, now)
    },
  )
  home.life.onEnd(follow)
}
