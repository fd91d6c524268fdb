/** Of its height: pulled further down than this, a sheet closes when the finger lets go. */
const farEnough = 0.25
/** Pixels per millisecond, over the last moments before the finger leaves. */
const flick = 0.4
const lastMoments = 160

/**
 * Lets a sheet follow the finger that pulls it down, and closes it after a flick or a long enough way.
 * What scrolls inside scrolls first: the sheet moves only when that has come to its top.
 */
export function followFinger(content: HTMLElement, close: () => void): () => void {
  const sheet = content.parentElement ?? content
  let start: { x: number; y: number; at: number } | undefined
  /** Where the sheet was, and when; none before it moves. */
  let pulled: { way: number; at: number }[] = []

  const move = (event: TouchEvent) => {
    const finger = event.touches[0]
    if (!start || !finger || event.touches.length > 1) return
    const down = finger.clientY - start.y
    const aside = Math.abs(finger.clientX - start.x)
    if (pulled.length === 0) {
      if (Math.max(Math.abs(down), aside) < 3) return
      if (down < aside || !event.cancelable || !atTop(event.target, sheet)) {
        start = undefined
        return
      }
      pulled = [{ way: 0, at: start.at }]
      sheet.style.transition = 'none'
    }
    event.preventDefault()
    const way = Math.max(0, down)
    pulled.push({ way, at: event.timeStamp })
    sheet.style.translate = `0 ${way}px`
  }

  const release = (event: TouchEvent) => {
    start = undefined
    const end = pulled.at(-1)
    if (!end) return
    const recent = pulled.find(({ at }) => event.timeStamp - at < lastMoments) ?? end
    const speed = (end.way - recent.way) / Math.max(1, event.timeStamp - recent.at)
    pulled = []
    sheet.style.transition = 'translate 220ms var(--ease-out)'
    const closes = end.way > sheet.offsetHeight * farEnough || speed > flick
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
