import { reaction } from 'mobx'
import { orElse, yesNo } from '../base/readers'
import type { HomeMap } from '../map/mapOverlay'
import type { MapObject } from './mapObject'
import { mapObjects } from './mapObjectStore'

/** Under which the map's selection knows markers and measurements of the user's own. */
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

/** The user's switch. */
export const isVisible = ({ style }: MapObject) => orElse(yesNo, true)(style.visibleOnMap)!

/** The rest of its look stays, also what has changed since it was listed. */
export const setVisible = ({ id }: MapObject, visibleOnMap: boolean) =>
  mapObjects.change(id, { style: { ...mapObjects.findLive(id)?.style, visibleOnMap } })

/** Whoever hides an object sees it go, wherever he does it. */
export function letGoOfHidden(home: HomeMap) {
  const follow = reaction(
    () => chosenObject(home),
    (now, before) => {
      if (now && now.id === before?.id && isVisible(before) && !isVisible(now)) letGoOf(home, now)
    },
  )
  home.life.onEnd(follow)
}
