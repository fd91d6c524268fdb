import { stingWarning, warningOfName } from './fishWarnings'

const withoutFish = (name: string) => name.replace(/[鱼魚]$/, '')

/** Whether a word tells one fish from others: 鲫 does, 黑 doesn't. */
const isTelling = (word: string) => word.length > 1 || /[\u9b5a-\u9ce4]/.test(word)

/** Those of which a name holds what somebody types: "马鲛鱼" is 马鲛, too. Else "野生鲫" is a 鲫鱼. */
export function fishCalled<T>(
  typed: string,
  all: readonly T[],
  namesOf: (fish: T) => readonly string[],
): T[] {
  const whole = typed.trim().toLowerCase()
  const word = whole.length > 2 ? withoutFish(whole) : whole
  const called = (isMeant: (name: string) => boolean) =>
    all.filter(fish => namesOf(fish).some(name => name && isMeant(name.toLowerCase())))
  const found = called(name => name.includes(word))
  // No 岩鲤 goes out as a 鲤鱼.
  if (found.length > 0 || ![undefined, stingWarning].includes(warningOfName(whole))) return found
  return called(name => whole.includes(isTelling(withoutFish(name)) ? withoutFish(name) : name))
}
