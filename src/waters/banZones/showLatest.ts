import type { Known } from '../../common/loading/LoadState'

interface Source<T> {
  question: Promise<readonly T[]>
  /** What the phone has kept of the last answer. */
  recall: () => Promise<Known<readonly T[]> | undefined>
  shown: readonly T[]
  show: (found: readonly T[]) => void
  signal: AbortSignal
}

/** Shows the answer. A map that starts without a network shows what it showed last. */
export async function showLatest<T>({ question, recall, shown, show, signal }: Source<T>) {
  try {
    const found = await question
    if (!signal.aborted) show(found)
  } catch (error) {
    const last = shown.length === 0 && !signal.aborted ? await recall() : undefined
    if (last && !signal.aborted) show(last.value)
    // So that it is asked for again.
    throw error
  }
}
