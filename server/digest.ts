import { createHash } from 'node:crypto'

/** By this a secret can be known again, but not learnt. */
export const digest = (secret: string) => createHash('sha256').update(secret).digest('hex')
