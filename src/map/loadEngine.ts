/** The engine is the app's largest script, so pages that will soon need a map call this ahead. */
export const loadEngine = () => import('./engine')
