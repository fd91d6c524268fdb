/*
 * Supplies the sample data for the imitated maker's server: places, reviews, catches, fish, water
 * quality and weather. Shared pieces such as bay, pond and angler are spread into several answers,
 * so the same id and name turn up wherever the app meets them. Constants are built once when the
 * module loads, while the functions reckon their times at each call. Tests await many of these
 * values literally, so a change here can break them.
 */
import { formatDate } from '../../src/common/format'

// Answers with the documented keys alone, each value in the oddest kind that the documents allow: numbers as texts,
// "null" for lists without entries, pictures by their paths.

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/**
 * Rounds down to whole seconds, as 1999 milliseconds give 1.
 */
const seconds = (time: number) => Math.floor(time / 1000)

/** They go out as numbers, which are larger than scripts can count. */
export const idOf = (number: number) => `17900000001000${String(number).padStart(5, '0')}`

/**
 * The number 8001 is padded to 08001, which makes the id 1790000000100008001. That is far above
 * 2^53, about 9.007 × 10^15, so it stays exact as text but not as a JavaScript number.
 */
export const user = {
  id: idOf(8001),
  nickName: '海风',
  avatarUrl: '/storage/avatars/haifeng.jpg',
  admin: 0,
}

/**
 * The tiles use gcj02, which is shifted against satellite positions by some hundred metres in
 * China. A position has to be converted before it is drawn on them. The zoom limits are texts and
 * need converting before they are compared as numbers.
 */
export const mapSource = {
  id: 1,
  name: '标准地图',
  tileUrl: '/storage/tiles/{z}/{x}/{y}.png',
  tileType: 0,
  coordinateType: 'gcj02',
  zoomMin: '3',
  zoomMax: '30',
  type: '',
  sourcesType: -1,
}

export const address = {
  province: '福建省',
  city: '厦门市',
  district: '集美区',
  address: '厦门市集美区杏林湾路',
}

/**
 * Both are spread into the search results and the followed list under different type numbers: the
 * bay is 1 in one and 7 in the other, the pond 9 and 3. Code that matches the two lists must go by
 * id or translate the type.
 */
const bay = { id: idOf(71001), name: '杏林湾', lat: 24.6, lon: 118.07 }
const pond = { id: idOf(71002), name: '集美钓场', lat: 24.58, lon: 118.1 }
export const station = { id: idOf(71003), name: '杏林湾水质站', lat: 24.59, lon: 118.08 }

/** As the search finds them. */
export const places = [
  { ...bay, type: 1, typeName: '水域', distance: '3.2', address: '厦门市集美区', icon: null },
  { ...pond, type: 9, typeName: '钓场', distance: '5.1', address: '厦门市集美区', icon: null },
  { ...station, type: 13, typeName: '水质站', distance: '4.4', address: '厦门市集美区', icon: null },
]

/** The list of what a user follows has other numbers for some kinds. */
export const followable = [
  { ...bay, type: 7, typeName: '水域', description: null, icon: null, free: 1, createTime: 1_700_000_000 },
  { ...pond, type: 3, typeName: '钓场', description: null, icon: null, free: 0, createTime: 1_700_000_000 },
]

/**
 * Spread into the water's active friends and into theirCatch, so that one usersId stands for the
 * same person in both. It has no plain id, and so leaves the id of a catch untouched.
 */
export const angler = { usersId: idOf(8002), nickName: '阿明', avatarUrl: '/storage/avatars/aming.jpg' }

/**
 * Nearly all numbers are texts here, and the centre is taken from bay so that page and search
 * agree on the place. The layerDictType is the followed list's 7, not the search's 1.
 */
export const water = {
  id: bay.id,
  name: bay.name,
  address: '厦门市集美区',
  centerLat: String(bay.lat),
  centerLon: String(bay.lon),
  distance: '3.2',
  rating: '4.5',
  commentNum: '3',
  tags: null,
  picList: ['/storage/waters/101.jpg'],
  activeFriendList: [{ ...angler, usersLeve: '3', catchNum: '5', attention: '0' }],
  fishTypeList: [{ fishId: idOf(11), fishName: '鲫鱼' }],
  fishList: null,
  admin: '0',
  layerDictType: '7',
  newData: { peopleCount: '2', picList: null },
  weather: {
    dayIndex: '78',
    temperature: '21.5',
    weather: 'CLOUDY',
    wind: { direction: '45', speed: '10' },
    pressure: '101200',
  },
}

/**
 * Much the same facts as for water, but with rating, commentNum and distance as real numbers: a
 * reader must accept both kinds. The id, name and position come from pond.
 */
export const ground = {
  ...pond,
  layerDictType: 3,
  picList: ['/storage/grounds/301.jpg'],
  rating: 4,
  commentNum: 1,
  distance: 5.1,
  address: '厦门市集美区杏前路',
  tagList: null,
  checkInNum: 12,
  rule: '一人一竿',
  claimStatus: false,
  openTime: '06:00-22:00',
  costPrice: '100元/天',
  waterDepth: '2-3米',
  contactPhone: '0592-1234567',
}

/**
 * A function, so that the review is two days old at the moment of the call. The number keeps ids
 * apart: 0 gives idOf(9001), 1 gives idOf(9002).
 */
export const theirReview = (content: string, number = 0) => ({
  id: idOf(9001 + number),
  nickName: '阿明',
  avatarUrl: '/storage/avatars/aming.jpg',
  usersLeve: '3',
  rating: '4',
  content,
  picList: null,
  tags: '水质好',
  createTime: seconds(Date.now() - 2 * day),
  praiseNum: '2',
  praise: false,
})

/** Every four hours of so many days, the oldest first: as old as its number, in hundredths of a degree. */
export const qualityHistory = (days: number) =>
  Array.from({ length: days * 6 }, (_, index) => ({
    detectionTime: seconds(Date.now() - (days * 6 - 1 - index) * 4 * hour),
    temperature: (10 + index / 100).toFixed(2),
    ph: '*',
  }))

/**
 * The time is that of loading the module and doesn't move on. The ph is "--" here and "*" in the
 * history; neither parses as a number.
 */
export const qualityStation = {
  name: station.name,
  province: '福建省',
  basin: '闽江流域',
  waterQualityRecord: {
    detectionTime: seconds(Date.now()),
    quality: 2,
    siteStatus: '正常',
    temperature: '21.50',
    ph: '--',
  },
}

/**
 * The age arrives as finished words, not as a time to reckon with. The flags are the text "0",
 * which JavaScript takes for true in a condition, so they have to be compared with a value.
 */
export const theirCatch = {
  id: idOf(501),
  content: '今天口很好',
  picList: ['/storage/catches/501.jpg'],
  city: '厦门市',
  inCity: '厦门',
  address: '杏林湾',
  createTime: '3小时前',
  ...angler,
  isAttention: '0',
  praiseNum: '4',
  commentNum: '1',
  isPraise: '0',
  fishId: idOf(11),
  fishName: '鲫鱼',
  fishImage: '/storage/fish/11.jpg',
  fishLength: '21.5',
  fishWeight: '0.4',
  awardContent: '',
  baseAwardContent: '',
  release: '0',
}

/**
 * Here praise is the text "1" and isPraise the boolean, whereas in theirReview praise itself is
 * the boolean. The same name can't be read alike in both.
 */
export const theirComment = {
  id: idOf(601),
  pid: '',
  content: '用的什么饵',
  createTime: '半小时前',
  usersAvatar: '/storage/avatars/laochen.jpg',
  usersNickname: '老陈',
  usersId: idOf(8003),
  inCity: '厦门',
  praise: '1',
  isPraise: false,
  subList: null,
}

/**
 * Builds a new object for each call. The heaviest catch and the latest one are the same record,
 * idOf(502), with the same weight of 1.2.
 */
export const catchHome = () => ({
  fishNum: 1,
  fishingNum: 2,
  provinceNum: 1,
  spotNum: 1,
  maxWeight: 1.2,
  maxCatchFishName: '鲫鱼',
  maxCatchFishImage: '/storage/fish/11.jpg',
  maxCatchRecordId: idOf(502),
  latelyList: [
    {
      id: idOf(502),
      fishName: '鲫鱼',
      fishPic: '/storage/catches/502.jpg',
      fishWeight: 1.2,
      createTime: 1_767_225_600,
      cityName: '厦门市',
      adName: '集美区',
    },
  ],
})

/** Its page is found by "id". */
export const species = {
  id: idOf(1011),
  fishId: idOf(11),
  fishName: '鲫鱼',
  fishImage: '/storage/fish/11.jpg',
}

/** As many as there are: the last is known by its name. */
export const dictionary = [
  species,
  ...Array.from({ length: 1500 }, (_, index) => ({
    id: idOf(2000 + index),
    fishId: idOf(5000 + index),
    fishName: `鱼${index + 1}`,
    fishImage: '/storage/fish/11.jpg',
  })),
]

export const speciesDetail = {
  fishName: '鲫鱼',
  fishImage: '/storage/fish/11.jpg',
  scientificName: 'Carassius auratus',
  localCommonNames: '喜头,鲫瓜子',
}

/** From the present hour on: warm, damp and windless. */
export function weather() {
  // Cuts the time down to the full hour, so 14:37 becomes 14:00 and the first entry covers the
  // present moment.
  const thisHour = Math.floor(Date.now() / hour) * hour
  const hours = Array.from({ length: 24 }, (_, number) => new Date(thisHour + number * hour))
  // Repeats one entry for all 24 hours, each with its own datetime. The offset is fixed text, so a
  // label names the right moment only if formatDate writes the time of that zone.
  const series = (entry: object) =>
    hours.map(time => ({
      datetime: `${formatDate(time, 'yyyy-MM-dd')}T${formatDate(time, 'HH:mm')}+08:00`,
      ...entry,
    }))
  // The daily lists hold this one day, while the hours may run on past midnight into the next.
  const date = `${formatDate(new Date(), 'yyyy-MM-dd')}T00:00+08:00`
  return {
    realtime: {
      skycon: 'CLOUDY',
      temperature: 32,
      apparent_temperature: 38,
      humidity: 0.75,
      pressure: 100800,
      wind: { speed: 3.6, direction: 90, gust: 7.2 },
      precipitation: { local: { intensity: 0 } },
      visibility: 12,
      cloudrate: 0.8,
      air_quality: { aqi: { chn: 60 } },
    },
    daily: {
      temperature: [{ date, min: 27, max: 33, avg: 30 }],
      skycon: [{ date, value: 'CLOUDY' }],
      astro: [{ date, sunrise: { time: '05:30' }, sunset: { time: '18:50' } }],
    },
    hourly: {
      temperature: series({ value: 32 }),
      dewpoint: series({ value: 27 }),
      humidity: series({ value: 0.75 }),
      wind: series({ speed: 3.6, direction: 90 }),
      gust: series({ value: 7.2 }),
      pressure: series({ value: 100800 }),
      visibility: series({ value: 12 }),
      cloudrate: series({ value: 0.8 }),
      precipitation: series({ value: 0, probability: 20 }),
      skycon: series({ value: 'CLOUDY' }),
    },
    alert: { adcodes: [{ name: '福建省' }, { name: '厦门市' }, { name: '集美区' }] },
    forecast_keypoint: '未来两小时不会下雨',
  }
}
