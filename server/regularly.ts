/**
 * Does work that nobody waits for, with a pause before each time. What fails, as where a page of the database is damaged, is
 * logged and tried again. Call the answer to end it.
 */
export function regularly(pause: number, work: () => unknown): () => void {
  const attempt = async () => {
    try {
      await work()
    } catch (error) {
      console.error('What the server does by itself has failed, and is tried again later:', error)
    }
  }
  const timer = setInterval(attempt, pause).unref()
  return () => clearInterval(timer)
}
