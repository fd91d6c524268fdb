import { observableRef } from 'mobx'
import { dayMs } from '../base/chinaTime'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { Latest } from '../common/loading/Latest'
import type { PageLife } from '../common/PageLife'
import { showToast } from '../common/popups/toast'
import type { MapKind } from '../map/BaseMaps'
import { trueNow } from '../net/serverClock'
import type { FoundPlace } from './api'
import { currentLocation } from './currentLocation'
import { isRough, knownNames, type LocationFix, stillThere } from './locationFix'
import { getCurrentLocation } from './locationService'
import { PlaceSearch } from './PlaceSearch'
import { coordinatesText, findPointAddress, type ReverseGeocodeResult } from './placeNames'
import { locateOnWish } from './startPosition'

type Names = ReverseGeocodeResult['names']

/** The place that the user chose for something they publish. */
export interface PickedLocation extends Names {
  position: Gcj02
  /** Whether others may see it. */
  showLocation: boolean
}

export interface LocationPrivacyProps {
  /** For what the place is chosen; decides how the button reads. */
  source: 'publish' | 'chatCreate' | 'camera' | 'album'
  /** The place to start from; without it, where the user is. */
  position?: Gcj02
  address?: string
  showLocation: boolean
  /** When the user was at the place that is asked for, in milliseconds. He may have gone home since. */
  time?: number
}

export class LocationPrivacyModel {
  position?: Gcj02
  /** Where the map opens, but too far off to be the answer. */
  private roughPosition?: Gcj02 = undefined
  private locating = false
  private names: Names = {}
  showLocation: boolean
  kind: MapKind = 'vector'
  readonly search: PlaceSearch
  private readonly picking: Latest

  constructor(
    private readonly life: PageLife,
    { position, address, showLocation, time }: LocationPrivacyProps,
  ) {
    this.showLocation = showLocation
    this.picking = new Latest(life)
    this.search = new PlaceSearch(life, () => this.start)
    makeModel<this, 'names' | 'roughPosition'>(this, {
      names: observableRef,
      position: observableRef,
      roughPosition: observableRef,
    })
    if (position) this.pick(position, { address: address?.trim() || undefined })
    else void this.findStart(time !== undefined && trueNow() - time > stillThere)
  }

  /** Where the map opens before anything is picked. */
  get start(): Gcj02 | undefined {
    return this.view ?? currentLocation.position
  }

  /** What the map should show: the picked place, or at least where the user may be. */
  get view(): Gcj02 | undefined {
    return this.position ?? this.roughPosition
  }

  /** Meanwhile the page shows little but the places found, as the keyboard takes up the rest. */
  get searching(): boolean {
    return this.search.text !== undefined
  }

  get addressLine(): string {
    if (!this.position) return this.locating ? '定位中...' : `${this.lastKnown}请选择位置`
    return this.address ?? coordinatesText(this.position)
  }

  /** Where the map opens when the phone doesn't tell where the user is now. */
  private get lastKnown(): string {
    const isShown = !this.view && currentLocation.exactWithin(dayMs) !== undefined
    return isShown ? `地图显示${currentLocation.ago}的位置，` : ''
  }

  private get address(): string | undefined {
    const { address, city = '', district = '' } = this.names
    return address ?? (city + district || undefined)
  }

  /** The place is picked at once. Its address follows with the server's answer; names that are known already stay. */
  pick(position: Gcj02, known: Names = {}) {
    // A new object, so that the map also returns to a place that is picked a second time.
    this.position = { ...position }
    this.names = known
    void this.picking.run(
      signal => findPointAddress(position, signal),
      ({ names }) => {
        this.names = { ...names, ...knownNames(known) }
      },
      // Without an address, the page shows the coordinates.
      () => {},
    )
  }

  /** Also while the search is open: a tap on the map closes it. */
  pickOnMap(position: Gcj02) {
    this.search.close()
    this.pick(position)
  }

  locate() {
    return this.find(() => locateOnWish())
  }

  private findStart(isGuess: boolean) {
    return this.find(
      () => getCurrentLocation({ showToast: true, shortTimeout: false, allowIpFallback: !this.lastKnown }),
      isGuess,
    )
  }

  private async find(locate: () => Promise<LocationFix | undefined>, isGuess = false) {
    this.locating = true
    await this.picking.run(locate, fix => {
      this.locating = false
      if (fix && (isGuess || isRough(fix))) this.roughPosition = fix.gcj02
      else if (fix) this.pick(fix.gcj02)
      // The search for its address was ended by this one, and begins again.
      else if (this.position) this.pick(this.position, this.names)
    })
  }

  setShowLocation(shown: boolean) {
    this.showLocation = shown
    if (!shown) showToast('隐藏位置后只有您自己能看到哦')
  }

  switchMap() {
    this.kind = this.kind === 'vector' ? 'satellite' : 'vector'
  }

  chooseResult({ position, address, city }: FoundPlace) {
    this.search.close()
    this.pick(position, { address: address || undefined, city: city || undefined })
  }

  confirmPlace() {
    if (!this.position) return showToast('请选择位置')
    const { position, names, showLocation, address } = this
    const place: PickedLocation = { ...names, position, address, showLocation }
    this.life.close(place)
  }
}
