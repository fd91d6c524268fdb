/** What the database answers with, and what lies in it. */
const kinds = [
  'IDBDatabase',
  'IDBObjectStore',
  'IDBIndex',
  'IDBTransaction',
  'IDBRequest',
  'Blob',
  'File',
  'Date',
] as const

type Scope = Pick<typeof globalThis, (typeof kinds)[number] | 'indexedDB'>

/** The page itself, then each frame. */
const scopes: Scope[] = []

/**
 * Once a full phone has cleared everything, the browser refuses the page all databases until it is loaded anew, which
 * may need a network. A frame within the page still gets them.
 */
export function renewDatabaseAccess() {
  if (typeof document === 'undefined') return
  if (scopes.length === 0) acceptOfAllScopes()
  // It stays: what is asked of a frame that is removed gets no answer.
  const frame = document.createElement('iframe')
  frame.hidden = true
  document.body.append(frame)
  const inside = frame.contentWindow as unknown as Scope
  scopes.push(inside)
  Object.defineProperty(globalThis, 'indexedDB', { configurable: true, value: inside.indexedDB })
}

/** A frame has classes of its own; `instanceof` shall know its objects, too. */
function acceptOfAllScopes() {
  const isInstance = Function.prototype[Symbol.hasInstance]
  scopes.push(globalThis)
  for (const kind of kinds)
    Object.defineProperty(globalThis[kind], Symbol.hasInstance, {
      value: (thing: unknown) => scopes.some(scope => isInstance.call(scope[kind], thing)),
    })
}
