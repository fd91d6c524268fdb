// Threads start without the loader for TypeScript, whoever started the server.
import { register } from 'tsx/esm/api'

register()
await import('./worker.ts')
