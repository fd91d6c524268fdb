import { tagTexts, text } from '../base/readers'

/** Names that come as a list, or as one text with commas or line breaks between them. */
export function splitToTextList(value: unknown): string[] {
  const pieces = Array.isArray(value) ? value : (text(value)?.split(/[,\n，、]/) ?? [])
  return tagTexts(pieces) ?? []
}
