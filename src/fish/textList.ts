import { eachOnce, listOf, text } from '../base/readers'

/** As many as the fish without a page have names. */
const readNames = eachOnce(listOf(text, 1000), name => name)

/** Names that come as a list, or as one text with commas or line breaks between them. */
export function splitToTextList(value: unknown): string[] {
  const pieces = Array.isArray(value) ? value : (text(value)?.split(/[,\n，、]/) ?? [])
  return readNames(pieces) ?? []
}
