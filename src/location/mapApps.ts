import type { Gcj02 } from '../base/coordinates'
import { deployment } from '../platform/deployment'

interface Destination extends Gcj02 {
  name: string
}

/** Addresses to try in turn. */
type RouteAddresses = (destination: Destination) => string[]

const source = deployment.mapAppSource

export interface MapApp {
  name: string
  addresses: RouteAddresses
}

export const mapApps: MapApp[] = [
  {
    name: '高德地图',
    addresses: to => [
      `androidamap://route/plan/?dlat=${decimal(to.lat)}&dlon=${decimal(to.lng)}&dname=${encoded(to.name)}&dev=0&t=0`,
    ],
  },
  {
    name: '百度地图',
    addresses: to => {
      const place = `${decimal(to.lat)},${decimal(to.lng)}`
      const destination = encodeURIComponent(`latlng:${place}|name:${destinationNameOr(to.name)}`)
      const route = `origin=${encodeURIComponent('我的位置')}&destination=${destination}&mode=driving`
      return [
        `baidumap://map/direction?${route}&coord_type=gcj02&src=${source}`,
        `baidumap://map/marker?location=${place}&title=${encoded(to.name)}&content=${encoded(to.name)}&coord_type=gcj02&src=${source}`,
      ]
    },
  },
  {
    name: '腾讯地图',
    addresses: to => [`qqmap://map/geocoder?coord=${decimal(to.lat)},${decimal(to.lng)}&referer=${source}`],
  },
]

const destinationNameOr = (name: string) => name.trim() || '目的地'
const encoded = (name: string) => encodeURIComponent(destinationNameOr(name))

/** The apps expect a decimal point in every number. */
const decimal = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value))
