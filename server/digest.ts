import { createHash } from 'node:crypto'

/** What is stored in place of a secret: it can be compared with one, but doesn't tell it. */
export const digest = (secret: string) => createHash('sha256').update(secret).digest('hex')
