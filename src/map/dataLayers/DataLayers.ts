import { observableRef, reaction, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { anyRecord, yesNo } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
import { whenNetworkReturns } from '../../net/networkReturn'
import { deployment } from '../../platform/deployment'
import { logWarning } from '../../platform/log'
import { preference } from '../../store/preferences'
import { session } from '../../store/session'
import { fetchLayerCategories } from './api'
import { type LayerCategory, leavesOf, notPointTypes } from './layerCategory'

/** Category id to 1 or 0. */
const storedSwitches = preference('mapLayerDictCache', anyRecord, {})
const storedBanZones = preference('showBanZones', yesNo, true)

const retryDelay = 30_000

/** Which data the home map shows: the server's categories, each on or off as the user has set it. */
export class DataLayers {
  categories: readonly LayerCategory[] = []

  constructor(private readonly fetchCategories = fetchLayerCategories) {
    makeModel<this, 'fetchCategories'>(this, { categories: observableRef, fetchCategories: false })
  }

  /** Follows the user's login until the page closes: guests have no data layers. */
  keepCurrent(life: PageLife) {
    const stop = reaction(
      () => session.token,
      () => void this.load(),
      { fireImmediately: true },
    )
    life.onEnd(stop)
    const loadMissing = () => {
      if (session.signedIn && this.categories.length === 0) void this.load()
    }
    life.every(retryDelay, loadMissing)
    life.onEnd(whenNetworkReturns(loadMissing))
  }

  /** Keeps what is there when the server cannot be asked. */
  async load(): Promise<void> {
    const { token } = session
    try {
      const categories = session.signedIn ? await this.fetchCategories() : []
      if (token === session.token) runInAction(() => this.show(categories))
    } catch (error) {
      logWarning('图层目录加载失败', error)
    }
  }

  private show(categories: LayerCategory[]) {
    this.categories = categories
  }

  /** A group is on when all that it holds is. */
  isShown({ id, show, children }: LayerCategory): boolean {
    if (children.length > 0) return children.every(child => this.isShown(child))
    return yesNo(storedSwitches.get()[id]) ?? show
  }

  setShown(category: LayerCategory, shown: boolean) {
    const changed = leavesOf([category]).map(({ id }) => [id, shown ? 1 : 0])
    void storedSwitches.set({ ...storedSwitches.get(), ...Object.fromEntries(changed) })
  }

  /** What the server calls a category of the tree's first two levels. */
  nameOf(id: number): string | undefined {
    const known = this.categories.flatMap(category => [category, ...category.children])
    return known.find(category => category.id === id && category.name !== '')?.name
  }

  /** The types of points to ask the server for. */
  get selectedPointTypes(): number[] {
    return [...this.shownIds].filter(id => !notPointTypes.includes(id))
  }

  /** Whether a category that draws something is on. */
  isOn(id: number): boolean {
    return this.shownIds.has(id)
  }

  private get shownIds(): Set<number> {
    const shown = leavesOf(this.categories).filter(leaf => this.isShown(leaf))
    return new Set(shown.map(({ id }) => id))
  }

  /** The maker's server tells guests nothing of them. */
  get hasBanZones(): boolean {
    return session.signedIn || deployment.ownServer
  }

  get showBanZones(): boolean {
    return this.hasBanZones && storedBanZones.get()
  }

  setShowBanZones(shown: boolean) {
    if (shown !== this.showBanZones) void storedBanZones.set(shown)
  }

  /** Back to what the server shows to everybody. */
  reset() {
    void storedSwitches.remove()
    void storedBanZones.set(true)
  }
}

export const dataLayers = new DataLayers()
