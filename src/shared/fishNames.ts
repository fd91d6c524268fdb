/** Whether one of a fish's names holds what somebody types: "马鲛鱼" is 马鲛, too. */
export function isCalled(names: readonly string[], typed: string): boolean {
  const word = typed
    .trim()
    .toLowerCase()
    .replace(/(?<=..)[鱼魚]$/, '')
  return names.some(name => name.toLowerCase().includes(word))
}
