import { minuteMs } from '../src/base/chinaTime'

/** Tells in the log when somebody sets the machine's clock, by which phones have to sign what they ask. */
export function watchClock() {
  const ahead = () => Date.now() - performance.now()
  let before = ahead()
  setInterval(() => {
    const minutes = Math.round((ahead() - before) / minuteMs)
    before = ahead()
    if (minutes !== 0)
      console.warn(`The clock has leapt ${minutes > 0 ? 'ahead' : 'back'} by ${Math.abs(minutes)} minutes.`)
  }, minuteMs).unref()
}
