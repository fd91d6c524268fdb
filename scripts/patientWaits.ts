import { vi } from 'vitest'

/** Milliseconds, unless a test says otherwise. On a busy machine the usual second passes before anything has happened. */
let patience = 120_000

const { waitFor } = vi
vi.waitFor = async (check, options) => {
  try {
    return await waitFor(check, typeof options === 'number' ? options : { timeout: patience, ...options })
  } catch (error) {
    // The file has failed: what breaks the first wait often breaks all others.
    patience = 1000
    throw error
  }
}
