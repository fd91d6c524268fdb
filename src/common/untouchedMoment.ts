import { whenIdle } from './whenIdle'

let touched: EventTarget | null = null

for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
  const note = ({ target, touches }: TouchEvent) => {
    touched = touches.length > 0 ? target : null
  }
  globalThis.addEventListener?.(type, note, { capture: true, passive: true })
}

/** What a finger has pressed may go from the page, and then nobody hears of its end. */
const fingerIsDown = () => touched instanceof Node && touched.isConnected

/** For what nobody waits for: resolves when the phone has nothing to do, however late, and no finger is on it. */
export async function untouchedMoment() {
  do await new Promise<void>(resolve => whenIdle(resolve, {}))
  while (fingerIsDown())
}
