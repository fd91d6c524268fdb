/** The engine is the app's largest script. Whoever will need a map soon calls this ahead. */
export const loadEngine = () => import('./engine')
