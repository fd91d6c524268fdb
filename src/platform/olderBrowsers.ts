/**
 * What the browsers of phones lack that can't get newer ones: Chromium 114 on HarmonyOS up to 4, Safari 15.4 on older
 * iPhones. Comes before all other scripts.
 */

/** Also where browsers have one of their own: in Safari's, a signal may never hear that another has ended. */
AbortSignal.any = signals => {
  const all = new AbortController()
  for (const signal of signals) {
    if (signal.aborted) all.abort(signal.reason)
    else signal.addEventListener('abort', () => all.abort(signal.reason), { once: true, signal: all.signal })
  }
  return all.signal
}

AbortSignal.timeout ??= milliseconds => {
  const late = new AbortController()
  setTimeout(() => late.abort(new DOMException('The time is over.', 'TimeoutError')), milliseconds)
  return late.signal
}

URL.canParse ??= (address, base) => {
  try {
    return Boolean(new URL(address, base))
  } catch {
    return false
  }
}

if (!('toSorted' in Array.prototype))
  // As the browser's own it must not turn up where somebody goes through an array's names.
  Object.defineProperty(Array.prototype, 'toSorted', {
    value(this: unknown[], compare?: (a: unknown, b: unknown) => number) {
      return [...this].sort(compare)
    },
  })

// Safari tells of a file chooser that was closed only since it can draw off the page. Then the next tap says so.
if (!('OffscreenCanvas' in globalThis))
  addEventListener(
    'pointerdown',
    () => {
      for (const field of document.querySelectorAll('body > [type=file]'))
        field.dispatchEvent(new Event('cancel'))
    },
    true,
  )

export {}
