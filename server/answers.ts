import type { FastifyRequest } from 'fastify'
import { convertCoordinates, type Position } from '../src/base/coordinates'
import { serverCode } from '../src/shared/serverCode'
import type { User } from './account/users'
import type { Kind } from './door/limits'
import type { Params } from './params'

export interface Call<U> {
  params: Params
  /** Whose token came with the request; missing for a guest. */
  user: U
  /** The phone's secret id, under which it signs. */
  client: string
  now: number
  request: FastifyRequest
}

export type Handler<U> = (call: Call<U>) => unknown

export interface RouteOptions {
  /** Guests are sent to the login. */
  signedIn?: boolean
  /** Only together with `signedIn`. */
  admin?: boolean
  /** Open to whoever has no signing key yet. */
  unsigned?: boolean
  /** Of the body, where the usual 64 kB are not enough. */
  mostBytes?: number
  /** Where each caller may have less of it than of other calls. */
  kind?: Kind
}

export type Register = {
  (path: string, handler: Handler<User | undefined>): void
  (path: string, options: RouteOptions & { signedIn: true }, handler: Handler<User>): void
  (path: string, options: RouteOptions, handler: Handler<User | undefined>): void
}

/** Routes below "/api". What a handler returns becomes "data" of the answer. */
export interface Api {
  get: Register
  post: Register
}

export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number,
    /** For what stands outside "/api". */
    readonly status = code,
  ) {
    super(message)
  }
}

/** Ends the call; `message` is a sentence for the user. */
export function refuse(message: string, code: number = serverCode.failed): never {
  throw new Refusal(message, code)
}

/** For a call whose caller is gone: nobody hears it, and the log says nothing. */
export const hungUp = () => new Refusal('请求已中断', 400)

export class WithMessage {
  constructor(readonly text: string) {}
}

/** An answer that brings its own text, such as "已收藏". */
export const withMessage = (message: string) => new WithMessage(message)

/** Times travel as seconds since 1970. */
export const seconds = (milliseconds: number) => Math.floor(milliseconds / 1000)

/** Positions travel in GCJ-02. */
export function latLon(position: Position) {
  const { lat, lng } = convertCoordinates(position, 'gcj02')
  return { lat, lon: lng }
}

/** This server's address as the caller knows it: a proxy in front may speak https, under a name of its own. */
export function serverAddress({ headers, protocol, host }: FastifyRequest): string {
  const { referer = '', 'sec-fetch-site': site } = headers
  // A browser says so when a page of this server asks.
  const isOwnPage = site === 'same-origin' && URL.canParse(referer)
  return isOwnPage ? new URL(referer).origin : `${protocol}://${host}`
}

interface PageOfList {
  /** From 1. */
  current: number
  size: number
  /** Of the whole list. */
  total: number
}

/** One page of a list as the app takes it. */
export const pageAnswer = <T>(records: T[], { current, size, total }: PageOfList) => ({
  records,
  current,
  pages: Math.ceil(total / size),
  total,
})
