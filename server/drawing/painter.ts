/**
 * Runs as a process of its own beside the server. Whatever ends it, such as a broken picture that a library stumbles
 * over, ends nothing else, and all of its memory goes back.
 */
import { writeFileSync } from 'node:fs'

// When the machine's memory gets short, the system ends this process and not the server.
if (process.platform === 'linux') writeFileSync('/proc/self/oom_score_adj', '1000')
// The terminal and systemd tell all processes to end; this one goes with the server.
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => undefined)
process.on('disconnect', () => process.exit())

const { drawings } = await import(process.argv[2]!)

process.on('message', async ([name, ...details]: [string, ...unknown[]]) => {
  try {
    tell({ drawn: await drawings[name](...details) })
  } catch (error) {
    tell({ failure: String(error) })
  }
})
tell({})

/** Nobody hears it when the server has just ended. */
function tell(message: object) {
  if (process.connected) process.send!(message, undefined, {}, () => undefined)
}
