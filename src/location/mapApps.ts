import type { Gcj02 } from '../base/coordinates'
import { deployment } from '../platform/deployment'

interface Destination extends Gcj02 {
  name: string
}

const source = deployment.mapAppSource

export interface MapApp {
  name: string
  /** To try in turn, on a phone that tells whether it has the app. */
  addresses: (destination: Destination) => string[]
  /** Of a page that leads into the app or shows the way itself: no browser tells what is installed. */
  webAddress: (destination: Destination) => string
}

export const mapApps: MapApp[] = [
  {
    name: '高德地图',
    addresses: to => [
      `androidamap://route/plan/?dlat=${decimal(to.lat)}&dlon=${decimal(to.lng)}&dname=${encoded(to.name)}&dev=0&t=0`,
    ],
    webAddress: to =>
      `https://uri.amap.com/navigation?to=${decimal(to.lng)},${decimal(to.lat)},${encoded(to.name)}&mode=car&coordinate=gaode&callnative=1&src=${source}`,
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
    webAddress: to =>
      `https://api.map.baidu.com/marker?location=${decimal(to.lat)},${decimal(to.lng)}&title=${encoded(to.name)}&content=${encoded(to.name)}&output=html&coord_type=gcj02&src=${source}`,
  },
  {
    name: '腾讯地图',
    addresses: to => [`qqmap://map/geocoder?coord=${decimal(to.lat)},${decimal(to.lng)}&referer=${source}`],
    webAddress: to =>
      `https://apis.map.qq.com/uri/v1/routeplan?type=drive&fromcoord=CurrentLocation&to=${encoded(to.name)}&tocoord=${decimal(to.lat)},${decimal(to.lng)}&referer=${source}`,
  },
]

/** On iPhones alone. */
export const appleMaps: MapApp = {
  name: '苹果地图',
  addresses: () => [],
  webAddress: to => `https://maps.apple.com/?daddr=${decimal(to.lat)},${decimal(to.lng)}&dirflg=d`,
}

const destinationNameOr = (name: string) => name.trim() || '目的地'
const encoded = (name: string) => encodeURIComponent(destinationNameOr(name))

/** The apps expect a decimal point in every number. */
const decimal = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value))
