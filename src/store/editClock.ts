/**
 * By which edits are dated, in milliseconds. Those of phones whose clocks differ must be comparable, so `net` sets the
 * server's time here.
 */
export const editClock = { now: () => Date.now() }
