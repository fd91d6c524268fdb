import { whenIdle } from './whenIdle'

let touched: EventTarget | null = null

for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
  const note = ({ target, touches }: TouchEvent) => {
    touched = touches.length > 0 ? target : null
  }
  globalThis.addEventListener?.(type, note, { capture: true, passive: true })
}

/** When the touched element has gone from the page, no event tells that the finger has left the screen. */
const fingerIsDown = () => touched instanceof Node && touched.isConnected

/** For work that can wait: resolves when the phone has nothing to do and no finger is on the screen, however late. */
export async function untouchedMoment() {
  do await new Promise<void>(resolve => whenIdle(resolve, {}))
  while (fingerIsDown())
}
