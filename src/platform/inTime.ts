/** The phone's answer; fails with these words when it lets the user wait for too long. */
export function inTime<T>(answer: Promise<T>, milliseconds: number, lateText: string): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const silence = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new Error(lateText)), milliseconds)
  })
  return Promise.race([answer, silence]).finally(() => clearTimeout(timer))
}
