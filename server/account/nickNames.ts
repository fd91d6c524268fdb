/** Letters that nobody sees or that turn the text round, but for the two that emoji are made with. */
const unseen = /(?![\u200D\uFE0F])[\p{DI}\p{Cc}\u2800]/gu

export const withoutUnseen = (name: string) => name.replace(unseen, '').trim()

/** The same for names that look alike: whatever their blanks, their case and their width. Empty where nothing shows. */
export const nameKey = (name: string) =>
  name
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[\s\p{DI}\p{Cc}\u2800]/gu, '')
