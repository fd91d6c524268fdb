import type { HomeMap } from './mapOverlay'

type Wish = (home: HomeMap) => void

/** The way to the home map from any page: to start a tool there, or to show something. */
class HomeMapDoor {
  private home?: HomeMap
  private waiting: Wish[] = []
  /** Brings the map to the front; the app's frame knows how. */
  private bringToFront = () => {}

  shownBy(bringToFront: () => void) {
    this.bringToFront = bringToFront
  }

  /** For the home map, which lives as long as the main screen. */
  opened(home: HomeMap) {
    this.home = home
    home.life.onEnd(() => {
      this.home = undefined
    })
    for (const wish of this.waiting.splice(0)) wish(home)
  }

  /** Shows the map first; what is wished is done as soon as the map stands. */
  go(wish: Wish) {
    this.bringToFront()
    if (this.home) wish(this.home)
    else this.waiting.push(wish)
  }
}

export const homeMap = new HomeMapDoor()
