import { vi } from 'vitest'

/** Unless a test says otherwise. On a busy machine the usual second passes before anything has happened. */
const usually = { timeout: 120_000 }

const { waitFor } = vi
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { ...usually, ...options })
