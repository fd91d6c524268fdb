import { isIPv6 } from 'node:net'
import type { FastifyRequest } from 'fastify'

/** Who waits for something that takes long. */
export interface Asking {
  /** Takes turns with others. */
  caller?: string
  /** Whether he still waits. */
  isWanted?: () => boolean
}

export const askingBy = ({ ip, socket }: FastifyRequest, caller = lineOf(ip)): Asking => ({
  caller,
  isWanted: () => !socket.destroyed,
})

/**
 * Whoever shares a line counts as one. By IPv6 it has endless addresses; many a one may choose all but the first three
 * of their eight parts.
 */
export const lineOf = (ip: string): string =>
  isIPv6(ip) && !ip.startsWith('::ffff:')
    ? ip.replace('::', ':0:0:0:0:').split(':').slice(0, 3).join(':')
    : ip
