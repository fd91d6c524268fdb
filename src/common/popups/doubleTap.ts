/** Whoever taps twice means once: the second tap must not press what the first has brought up. */
export function keepDoubleTapsFromNewThings() {
  let first: EventTarget | null = null
  const listener = (event: MouseEvent) => {
    if (event.detail <= 1) first = event.target
    else if (isWithin(event.target, '.adm-mask') || hasGone(first)) event.stopPropagation()
  }
  addEventListener('click', listener, { capture: true })
  addEventListener('dblclick', listener, { capture: true })
}

const isWithin = (target: EventTarget | null, selector: string) =>
  target instanceof Element && target.closest(selector) !== null

/** Something else stands in its place, or another page lies over it. */
const hasGone = (target: EventTarget | null) =>
  target instanceof Element && (!target.isConnected || isWithin(target, '[inert]'))
