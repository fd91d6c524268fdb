import { anyRecord, type Reader } from '../base/readers'

const key = 'ostrelle-carried-over'
const values = new Map<string, () => unknown>()

/** Loads the app anew, with what `carryOver` names as the user has left it. */
export function reloadApp() {
  // Until the window goes, the user may change it.
  addEventListener('pagehide', () => {
    const kept = Array.from(values, ([name, value]) => [name, value()])
    sessionStorage.setItem(key, JSON.stringify(Object.fromEntries(kept)))
  })
  location.reload()
}

let brought: Record<string, unknown> | undefined

/** Names what outlasts `reloadApp`, and gives what it was before; missing at every other start. */
export function carryOver<T>(name: string, reader: Reader<T>, value: () => T | undefined): T | undefined {
  values.set(name, value)
  brought ??= takeBrought()
  const before = reader(brought[name])
  delete brought[name]
  return before
}

function takeBrought() {
  const text = globalThis.sessionStorage?.getItem(key)
  if (!text) return {}
  sessionStorage.removeItem(key)
  return anyRecord(JSON.parse(text)) ?? {}
}
