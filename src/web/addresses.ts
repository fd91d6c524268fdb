import { deployment } from '../platform/deployment'

function schemeOf(address: string): string | undefined {
  return URL.canParse(address) ? new URL(address).protocol.slice(0, -1) : undefined
}

export function isWebAddress(address: string): boolean {
  const scheme = schemeOf(address)
  return scheme === 'http' || scheme === 'https'
}

/** Where the maker's pages lie, who may ask for the user's login, place and settings. */
export const ownOrigins = [deployment.webHost, deployment.cloudMapAddress].map(host => new URL(host).origin)

export const isOwnAddress = (address: string) =>
  isWebAddress(address) && ownOrigins.includes(new URL(address).origin)

/** What a link in a page may hand to another app of the phone. */
export const outsideSchemes = [
  'tel',
  'mailto',
  'sms',
  'geo',
  'maps',
  'weixin',
  'weixinapp',
  'taobao',
  'tmall',
  'openapp.jdmobile',
  'pinduoduo',
  'imeituan',
  'eleme',
]

export const leavesApp = (address: string) => outsideSchemes.includes(schemeOf(address) ?? '')
