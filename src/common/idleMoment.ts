let touched: EventTarget | null = null

for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
  const note = ({ target, touches }: TouchEvent) => {
    touched = touches.length > 0 ? target : null
  }
  globalThis.addEventListener?.(type, note, { capture: true, passive: true })
}

/** What a finger has pressed may go from the page, and then nobody hears of its end. */
const fingerIsDown = () => touched instanceof Node && touched.isConnected

const idle = () =>
  new Promise<void>(resolve => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(() => resolve())
    else setTimeout(resolve, 100)
  })

/** Resolves when the phone has nothing to do, and no finger is on it. */
export async function idleMoment() {
  do await idle()
  while (fingerIsDown())
}
