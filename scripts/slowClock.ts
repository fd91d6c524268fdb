/**
 * The clock of the unit tests moves in steps of a second: what one test makes, it makes in the same millisecond,
 * as on a machine that is quick enough. Tests with a clock of their own replace it.
 */
const now = Date.now
Date.now = () => Math.floor(now() / 1000) * 1000
