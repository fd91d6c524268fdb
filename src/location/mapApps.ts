import { convertCoordinates, type Gcj02, type Position } from '../base/coordinates'
import { deployment } from '../platform/deployment'
import { logWarning } from '../platform/log'
import { surrounds } from '../shared/lines'

interface Destination extends Position<'gcj02' | 'wgs84'> {
  name: string
}

/**
 * The place as map apps have it: in GCJ-02 as far as China's border, and as measured beyond. The server's positions are
 * shifted in a whole box round China, which holds Korea and Thailand, too.
 */
export async function placeForMapApps(place: Gcj02): Promise<Position<'gcj02' | 'wgs84'>> {
  const measured = convertCoordinates(place, 'wgs84')
  try {
    // From the borders of the package country-coder, which are right within two kilometres, and drawn five farther out:
    // an unshifted place on this side would be half a kilometre off.
    const { default: china } = await import('./chinaOutline.json')
    return surrounds(china, [measured.lng, measured.lat]) ? place : measured
  } catch (error) {
    logWarning('国界轮廓加载失败', error)
    return place
  }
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
    webAddress: to => {
      const place = [decimal(to.lng), decimal(to.lat), encoded(to.name)].join()
      const system = to.system === 'wgs84' ? 'wgs84' : 'gaode'
      return `https://uri.amap.com/navigation?to=${place}&mode=car&coordinate=${system}&callnative=1&src=${source}`
    },
  },
  {
    name: '百度地图',
    addresses: to => {
      const place = `${decimal(to.lat)},${decimal(to.lng)}`
      const destination = encodeURIComponent(`latlng:${place}|name:${destinationNameOr(to.name)}`)
      const route = `origin=${encodeURIComponent('我的位置')}&destination=${destination}&mode=driving`
      return [
        `baidumap://map/direction?${route}&coord_type=${to.system}&src=${source}`,
        `baidumap://map/marker?location=${place}&title=${encoded(to.name)}&content=${encoded(to.name)}&coord_type=${to.system}&src=${source}`,
      ]
    },
    webAddress: to =>
      `https://api.map.baidu.com/marker?location=${decimal(to.lat)},${decimal(to.lng)}&title=${encoded(to.name)}&content=${encoded(to.name)}&output=html&coord_type=${to.system}&src=${source}`,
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
