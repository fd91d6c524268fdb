/** Of its height: pulled further down than this, a sheet closes when the finger lets go. */
const farEnough = 0.25
/** Pixels per millisecond. */
const flick = 0.35

/**
 * Lets a sheet follow the finger that pulls it down, and closes it after a flick or a long enough way.
 * What scrolls inside scrolls first: the sheet moves only when that has come to its top.
 */
export function followFinger(content: HTMLElement, close: () => void): () => void {
  const sheet = content.parentElement ?? content
  let start: { x: number; y: number; at: number } | undefined
  let pulled: { way: number; speed: number; at: number } | undefined

  const move = (event: TouchEvent) => {
    const finger = event.touches[0]
    if (!start || !finger || event.touches.length > 1) return
    const down = finger.clientY - start.y
    const aside = Math.abs(finger.clientX - start.x)
    if (!pulled) {
      if (Math.max(Math.abs(down), aside) < 3) return
      if (down < aside || !event.cancelable || !atTop(event.target, sheet)) {
        start = undefined
        return
      }
      pulled = { way: 0, speed: 0, at: start.at }
      sheet.style.transition = 'none'
    }
    event.preventDefault()
    const way = Math.max(0, down)
    const time = Math.max(1, event.timeStamp - pulled.at)
    pulled = { way, speed: (way - pulled.way) / time, at: event.timeStamp }
    sheet.style.translate = `0 ${way}px`
  }

  const release = (event: TouchEvent) => {
    start = undefined
    if (!pulled) return
    const { way, speed, at } = pulled
    pulled = undefined
    const rested = event.timeStamp - at > 100
    sheet.style.transition = 'translate 220ms var(--ease-out)'
    const closes = way > sheet.offsetHeight * farEnough || (speed > flick && !rested)
    if (closes && event.type === 'touchend') close()
    else sheet.style.translate = ''
  }

  const begin = (event: TouchEvent) => {
    const [finger, another] = event.touches
    start = finger && !another ? { x: finger.clientX, y: finger.clientY, at: event.timeStamp } : undefined
  }
  content.addEventListener('touchstart', begin, { passive: true })
  // Only a listener that may refuse the scrolling can take the finger over from it.
  content.addEventListener('touchmove', move, { passive: false })
  content.addEventListener('touchend', release)
  content.addEventListener('touchcancel', release)
  return () => {
    content.removeEventListener('touchstart', begin)
    content.removeEventListener('touchmove', move)
    content.removeEventListener('touchend', release)
    content.removeEventListener('touchcancel', release)
  }
}

function atTop(touched: EventTarget | null, sheet: HTMLElement): boolean {
  for (let each = touched as Element | null; each && each !== sheet; each = each.parentElement) {
    if (each.scrollTop > 0) return false
  }
  return true
}
