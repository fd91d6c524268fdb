import { getGlobalDispatcher, prewarm, setWorkerUrl } from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'
import { OneAtATime } from '../common/loading/OneAtATime'
import { fetchFile } from '../net/importWhole'
import { keepTrying } from '../net/keepTrying'
import { hasAppFiles } from '../platform/appFiles'
import { startupDone } from '../platform/startupDone'
import { startWorkersAfter } from './engineInsides'

/** Milliseconds that new workers have for their first answer. */
const patience = 10_000

/**
 * The workers draw everything but the tiles. They start before the first map needs them, and stay for the next;
 * when their file gets lost on the way, they start as soon as it can be had.
 */
export function startWorkers() {
  setWorkerUrl(workerUrl)
  const workers = getGlobalDispatcher()
  // On a first visit their file, half as large as the engine, would come together with the tiles, which need no workers.
  if (!hasAppFiles()) startWorkersAfter(startupDone, workers)
  prewarm()
  const startAgain = async () => {
    // First the file alone: every new start lets the maps draw all that they show anew.
    await fetchFile(workerUrl)
    await workers.ensureWorkers()
    if (!(await workers.ping(patience))) throw new Error('The workers do not answer')
  }
  const starting = new OneAtATime()
  workers.on('error', () =>
    starting.run(() => keepTrying(startAgain, () => true, new AbortController().signal)),
  )
}
