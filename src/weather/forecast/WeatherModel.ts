import { makeAutoObservable, observableRef, reaction } from 'mobx'
import type { Gcj02 } from '../../common/coordinates'
import { LoadState } from '../../common/LoadState'
import type { PageLife } from '../../navigation/PageLife'
import { fetchWeather } from '../api'
import { isNear, type NamedPlace, resolvePlace } from '../resolvePlace'
import type { WeatherSnapshot } from './weatherSnapshot'

export class WeatherModel {
  weather: LoadState<WeatherSnapshot>
  /** What the page was opened for; without it the weather is that of the user's own place. */
  private given?: NamedPlace
  private loadedFor?: Gcj02

  constructor(life: PageLife, given?: NamedPlace) {
    this.given = given
    this.loadedFor = this.place?.position
    this.weather = new LoadState(life, signal => fetchWeather(this.place?.position, signal))
    makeAutoObservable<this, 'given' | 'loadedFor'>(this, { given: observableRef, loadedFor: false })
    life.onEnd(reaction(() => this.place, this.follow))
    life.onShownAgain(() => {
      if (this.weather.status !== 'loading') void this.weather.refresh()
    })
  }

  get place(): NamedPlace<Gcj02> | undefined {
    return resolvePlace(this.given)
  }

  /** "厦门市天气" */
  get title(): string {
    const name = this.place?.name
    if (!name) return '实时天气'
    return `${/(市|区|县|盟|自治州)$/.test(name) ? name : `${name}市`}天气`
  }

  /** A tab's place changes while the tab lives. */
  showPlace(given: NamedPlace | undefined) {
    this.given = given
  }

  /** Another place starts from nothing, so that its title never stands over the former one's weather. */
  private follow = (place: NamedPlace<Gcj02> | undefined) => {
    const position = place?.position
    if (position && this.loadedFor && isNear(position, this.loadedFor)) return
    if (position === this.loadedFor) return
    this.loadedFor = position
    void this.weather.reload()
  }
}
