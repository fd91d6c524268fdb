/** Longer than a slow page takes to answer; then the frame may go on by itself. */
const patience = 30_000

/**
 * Whether a foreign page answers and may be shown in a frame. The frame itself keeps both secret and shows the
 * browser's own error page; an `<object>` tells. It runs no script of the page.
 */
export function canBeFramed(address: string): Promise<boolean> {
  const room = document.createElement('iframe')
  // A frame that is not displayed loads nothing.
  room.style.cssText = 'position: fixed; width: 1px; height: 1px; opacity: 0; pointer-events: none'
  room.sandbox.value = 'allow-same-origin'
  document.body.append(room)
  const probe = room.contentDocument!.createElement('object')
  return new Promise<boolean>(resolve => {
    probe.onload = () => resolve(true)
    probe.onerror = () => resolve(false)
    setTimeout(() => resolve(true), patience)
    probe.data = address
    room.contentDocument!.body.append(probe)
  }).finally(() => room.remove())
}
