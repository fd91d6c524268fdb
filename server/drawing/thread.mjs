// Threads start without the loader for TypeScript, whoever started the server.
import { parentPort, workerData } from 'node:worker_threads'
import { register } from 'tsx/esm/api'

register()
const { draw } = await import(workerData)

parentPort.on('message', async order => {
  try {
    parentPort.postMessage({ picture: new Uint8Array(await draw(order)) })
  } catch (error) {
    parentPort.postMessage({ failure: String(error) })
  }
})
parentPort.postMessage({})
