/** Whether the phone had no room for it. When the disk itself is full, browsers only know that writing has failed. */
export const isPhoneFull = (error: unknown) =>
  ['QuotaExceededError', 'UnknownError'].includes((error as Error | undefined)?.name ?? '')
