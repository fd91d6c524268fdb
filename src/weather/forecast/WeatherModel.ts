import { observableRef, reaction } from 'mobx'
import { halfHourOf } from '../../base/chinaTime'
import type { Gcj02 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import { runningTime } from '../../common/minuteClock'
import type { PageLife } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { isNear } from '../../location/nearness'
import { type NamedPlace, resolvePlace } from '../../location/resolvePlace'
import { locateOnceAsked } from '../../location/startPosition'
import { fetchWeather, findLastWeather, type WeatherPlace } from '../api'
import { parseWeatherSnapshot, type ToldWeather, type WeatherSnapshot } from './weatherSnapshot'

export class WeatherModel {
  readonly weather: LoadState<ToldWeather, WeatherPlace>
  /** Whose weather is shown; missing while nobody knows where the user is. */
  private place?: NamedPlace<Gcj02>
  /** The phone has measured that place. */
  private isMeasured = currentLocation.isMeasured

  /** @param given what the page was opened for; without it the weather is that of the user's own place */
  constructor(
    life: PageLife,
    private readonly given?: NamedPlace,
  ) {
    this.place = resolvePlace(given)
    this.weather = new LoadState(life, (signal, subject) => fetchWeather(subject, signal), {
      subject: { position: this.place?.position },
      known: subject => findLastWeather(subject, { ofUser: !this.given }),
    })
    makeModel<this, 'place' | 'given' | 'isMeasured'>(this, {
      place: observableRef,
      given: false,
      isMeasured: false,
    })
    if (!given) void locateOnceAsked()
    life.onEnd(reaction(() => resolvePlace(this.given), this.learn))
    life.onShownAgain(() => void this.loadAnew('renew'))
    // The summary speaks of what is still to come, and never of another day; and the user may have driven on.
    const halfHour = () => halfHourOf(new Date(runningTime()))
    life.onEnd(reaction(halfHour, () => void this.loadAnew('renew')))
  }

  /** The weather of now, from an answer that may be some hours old. */
  present(told: ToldWeather): WeatherSnapshot {
    return parseWeatherSnapshot(told, new Date(Math.max(told.time.getTime(), runningTime())))
  }

  /** "厦门市天气" */
  get title(): string {
    const name = this.place?.name
    if (!name) return '实时天气'
    return `${/(市|区|县|盟|自治州|香港|澳门)$/.test(name) ? name : `${name}市`}天气`
  }

  refresh() {
    return this.loadAnew('refresh')
  }

  /** Keeps what is shown while the place is the same. For another place it is removed at once. */
  private loadAnew(how: 'refresh' | 'renew'): Promise<void> {
    const place = resolvePlace(this.given)
    const stays = this.isShown(place)
    this.place = place
    this.isMeasured = currentLocation.isMeasured
    return stays ? this.weather[how]() : this.weather.turnTo({ position: place?.position })
  }

  private isShown(place: NamedPlace<Gcj02> | undefined): boolean {
    return place && this.place ? isNear(place.position, this.place.position) : place === this.place
  }

  /**
   * Loads once the user's place is known or, after the network's, measured, and adds its name when that comes later.
   * Other moves wait for the next half hour.
   */
  private learn = (place: NamedPlace<Gcj02> | undefined) => {
    const isFound = !this.given && !this.isMeasured && currentLocation.isMeasured
    if (!this.place || isFound) void this.loadAnew('renew')
    else if (place && this.isShown(place)) this.place = { ...this.place, name: place.name }
  }
}
