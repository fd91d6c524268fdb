type Level = 'debug' | 'info' | 'warn' | 'error'

/** Secrets, tokens, whole addresses and the user's position never belong in a log line. */
function write(level: Level, message: string, error?: unknown) {
  if (level === 'debug' && !import.meta.env?.DEV) return
  if (error === undefined) console[level](message)
  else console[level](message, error)
}

export const logDebug = (message: string) => write('debug', message)
export const logInfo = (message: string) => write('info', message)
export const logWarning = (message: string, error?: unknown) => write('warn', message, error)
export const logError = (message: string, error?: unknown) => write('error', message, error)
