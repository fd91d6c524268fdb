/** What stands for a photo in tests that open none. */
export const bytesOf = (text: string) => new TextEncoder().encode(text).buffer
