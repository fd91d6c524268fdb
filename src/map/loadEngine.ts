/** The engine is the app's largest script, so pages that will soon need a map call this ahead. */
export async function loadEngine() {
  const engine = await import('./engine')
  isThere = true
  return engine
}

let isThere = false
export const engineIsThere = () => isThere
