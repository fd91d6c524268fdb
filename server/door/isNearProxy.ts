import { BlockList, isIPv6 } from 'node:net'

const ownNetwork = new BlockList()
for (const [address, bits] of [
  ['127.0.0.0', 8],
  ['10.0.0.0', 8],
  ['172.16.0.0', 12],
  ['192.168.0.0', 16],
  ['169.254.0.0', 16],
] as const)
  ownNetwork.addSubnet(address, bits)
ownNetwork.addAddress('::1', 'ipv6')
ownNetwork.addSubnet('fc00::', 7, 'ipv6')
ownNetwork.addSubnet('fe80::', 10, 'ipv6')

/**
 * Whether to believe who somebody says he asks for: a proxy on this machine or in its network, which asks us itself. A
 * guest in the same network could else be somebody new with each call. Whoever has hung up has no address any more.
 */
export const isNearProxy = (address: string | undefined, steps: number) =>
  steps === 0 && !!address && ownNetwork.check(address, isIPv6(address) ? 'ipv6' : 'ipv4')
