/** Without a number only until what waits already has run. */
export const pause = (milliseconds = 0) => new Promise<void>(resolve => setTimeout(resolve, milliseconds))
