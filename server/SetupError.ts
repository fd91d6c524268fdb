/** A fault that whoever starts the server has to mend: its message says in one line what is wrong and what to do. */
export class SetupError extends Error {}

export function endWithReason(error: unknown): never {
  if (!(error instanceof SetupError)) throw error
  console.error(error.message)
  process.exit(1)
}
