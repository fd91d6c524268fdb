import { makeModel } from '../../base/model'
import { onNetworkReturn } from '../../net/networkReturn'
import type { MapSource } from '../../shared/mapSource'
import { tileUrlsOf } from '../tileUrls'
import { TileServer } from './TileServer'

/** Where all maps get their tiles. */
class TileServers {
  /** Grows when tiles that were missing can be had. */
  returns = 0
  private readonly known = new Map<string, TileServer>()

  constructor() {
    makeModel<this, 'known'>(this, { known: false })
    onNetworkReturn(() => {
      for (const server of this.known.values()) server.tryAgain()
    })
  }

  /** The one that has a tile. Its numbered machines count as one. */
  at(address: string): TileServer {
    const host = address.split('/')[2]?.replace(/(\d+|\{\w+\})(?=\..*[a-z])/gi, '') ?? ''
    const server = this.known.get(host) ?? new TileServer(this.tell)
    this.known.set(host, server)
    return server
  }

  of = (source: MapSource): TileServer => this.at(tileUrlsOf(source)[0]!)

  private tell() {
    this.returns++
  }
}

export const tileServers = new TileServers()
