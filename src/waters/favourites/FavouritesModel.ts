import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { follows, loadFollowedPlaces, recallFollowedPlaces } from '../followedPlaces'
import { openPlacePage } from '../openPlace'
import { distanceFromUser, type MapPlace, placeKey } from '../place'
import { type FollowedPlace, mapPlaceOf } from './followedPlace'

type FavouriteSort = 'time' | 'distance'

export class FavouritesModel {
  readonly places: LoadState<FollowedPlace[]>
  keyword = ''
  /** 0 shows all kinds. */
  selectedType = 0
  private chosenSort: FavouriteSort = 'time'

  constructor(
    private readonly life: PageLife,
    private readonly picking: boolean,
  ) {
    this.places = new LoadState(life, loadFollowedPlaces, { subject: 'all', known: recallFollowedPlaces })
    makeModel<this, 'picking'>(this, { picking: false })
    // On a place's own page the user may have stopped following it.
    life.onShownAgain(this.places.renew)
  }

  private get all(): FollowedPlace[] {
    const places = this.places.value ?? []
    return places.filter(place => follows.has(placeKey(place)) !== false)
  }

  /** Distances need a position to count from. */
  get sort(): FavouriteSort {
    return currentLocation.exactPosition ? this.chosenSort : 'time'
  }

  get visibleFavourites(): FollowedPlace[] {
    const word = this.keyword.trim().toLowerCase()
    const found = this.all.filter(
      ({ placeType, name, category, typeLabel }) =>
        (this.selectedType === 0 || placeType === this.selectedType) &&
        [name, category, typeLabel].some(each => each.toLowerCase().includes(word)),
    )
    const order = (place: FollowedPlace) =>
      this.sort === 'distance' ? (this.distanceTo(place) ?? 0) : -(place.createTime?.getTime() ?? 0)
    return found.toSorted((a, b) => order(a) - order(b))
  }

  /** With the number of places of each kind, all of them first. */
  get categories(): { type: number; label: string; count: number }[] {
    const types = [...new Set(this.all.map(({ placeType }) => placeType))].sort((a, b) => a - b)
    const counted = types.map(type => {
      const places = this.all.filter(({ placeType }) => placeType === type)
      return { type, label: places[0]!.typeLabel, count: places.length }
    })
    return [{ type: 0, label: '全部', count: this.all.length }, ...counted]
  }

  /** Metres; to a lake or river those to its nearest shore, or to its middle where the server doesn't tell that. */
  distanceTo({ position }: FollowedPlace): number | undefined {
    return distanceFromUser({ userPosition: currentLocation.exactPosition }, position)
  }

  setKeyword(keyword: string) {
    this.keyword = keyword
  }

  selectType(type: number) {
    this.selectedType = type
  }

  sortBy(sort: FavouriteSort) {
    this.chosenSort = sort
  }

  /** The map, when it asked, gets the place; otherwise its page opens. */
  choose(followed: FollowedPlace) {
    const place: MapPlace | undefined = mapPlaceOf(followed, currentLocation.exactPosition)
    if (!place) return
    if (this.picking) this.life.close(place)
    else void openPlacePage(place)
  }
}
