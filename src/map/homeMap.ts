import { observableRef } from 'mobx'
import { makeModel } from '../base/model'
import type { PageLife } from '../common/PageLife'
import { goTo } from '../navigation/stack'
import { endStartup } from '../platform/startupDone'
import type { HomeMap } from './mapOverlay'

const openMainScreen = () => goTo('/main')

type Wish = (home: HomeMap) => void

/** The way to the home map from any page: to start a tool there, or to show something. */
class HomeMapAccess {
  private home?: HomeMap
  private waiting: Wish[] = []
  private bringToFront = openMainScreen

  constructor() {
    makeModel<this, 'home' | 'waiting' | 'bringToFront'>(this, {
      home: observableRef,
      waiting: false,
      bringToFront: false,
    })
  }

  /** Whether its first picture has all its tiles. */
  get drawn(): boolean {
    return this.home?.map.complete ?? false
  }

  /** Whether something is being measured, recorded or looked up on it. */
  get isInUse(): boolean {
    return this.home?.work !== undefined
  }

  /** For the main screen, which holds the map and knows how to bring it to the front. */
  heldBy(life: PageLife, bringToFront: () => void) {
    this.bringToFront = bringToFront
    life.onEnd(() => {
      this.bringToFront = openMainScreen
    })
  }

  /** For the home map once its features are there; it lives as long as the main screen. */
  opened(home: HomeMap) {
    this.home = home
    home.life.onEnd(() => {
      this.home = undefined
    })
    for (const wish of this.waiting.splice(0)) wish(home)
  }

  /** Brings the map to the front, and then does what the caller wants there. */
  go(wish: Wish) {
    this.bringToFront()
    if (this.home) return wish(this.home)
    this.waiting.push(wish)
    endStartup()
  }
}

export const homeMap = new HomeMapAccess()
