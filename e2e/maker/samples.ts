import { formatDate } from '../../src/common/format'

// Answers with the documented keys alone, in the kinds of values that the documents name.

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

const seconds = (time: number) => Math.floor(time / 1000)

export const user = { id: '8001', nickName: '海风', avatarUrl: '/storage/avatars/haifeng.jpg', admin: 0 }

export const mapSource = {
  id: 1,
  name: '标准地图',
  tileUrl: '/storage/tiles/{z}/{x}/{y}.png',
  tileType: 0,
  coordinateType: 'gcj02',
  sourcesType: -1,
}

export const address = {
  province: '福建省',
  city: '厦门市',
  district: '集美区',
  address: '厦门市集美区杏林湾路',
}

const bay = { id: '101', name: '杏林湾', lat: 24.6, lon: 118.07 }
const pond = { id: '301', name: '集美钓场', lat: 24.58, lon: 118.1 }

/** As the search finds them. */
export const places = [
  { ...bay, type: 1, typeName: '水域', distance: '3.2', address: '厦门市集美区', icon: null },
  { ...pond, type: 9, typeName: '钓场', distance: '5.1', address: '厦门市集美区', icon: null },
]

/** The list of what a user follows has other numbers for some kinds. */
export const followable = [
  { ...bay, type: 7, typeName: '水域', description: null, icon: null, free: 1, createTime: 1_700_000_000 },
  { ...pond, type: 3, typeName: '钓场', description: null, icon: null, free: 0, createTime: 1_700_000_000 },
]

export const water = {
  id: bay.id,
  name: bay.name,
  address: '厦门市集美区',
  centerLat: bay.lat,
  centerLon: bay.lon,
  distance: 3.2,
  rating: 4.5,
  commentNum: 1,
  tags: ['免费', '淡水'],
  picList: ['/storage/waters/101.jpg'],
  activeFriendList: [
    {
      usersId: '8002',
      nickName: '阿明',
      avatarUrl: '/storage/avatars/aming.jpg',
      usersLeve: 3,
      catchNum: 5,
      attention: false,
    },
  ],
  fishTypeList: [{ fishId: '11', fishName: '鲫鱼' }],
  fishList: [],
  admin: false,
  layerDictType: 7,
  newData: { peopleCount: 2, picList: [] },
  weather: {
    dayIndex: 78,
    temperature: 21.5,
    weather: 'CLOUDY',
    wind: { direction: 45, speed: 10 },
    pressure: 101200,
  },
}

export const ground = {
  ...pond,
  layerDictType: 3,
  picList: ['/storage/grounds/301.jpg'],
  rating: 4,
  commentNum: 1,
  distance: 5.1,
  address: '厦门市集美区杏前路',
  tagList: ['草鱼', '夜钓'],
  checkInNum: 12,
  rule: '一人一竿',
  claimStatus: false,
  openTime: '06:00-22:00',
  costPrice: '100元/天',
  waterDepth: '2-3米',
  contactPhone: '0592-1234567',
}

export const theirReview = (content: string) => ({
  id: '9001',
  nickName: '阿明',
  avatarUrl: '/storage/avatars/aming.jpg',
  usersLeve: 3,
  rating: 4,
  content,
  picList: [],
  tags: '水质好',
  createTime: seconds(Date.now() - 2 * day),
  praiseNum: 2,
  praise: false,
})

export const theirCatch = {
  id: '501',
  content: '今天口很好',
  picList: ['/storage/catches/501.jpg'],
  city: '厦门市',
  inCity: '厦门',
  address: '杏林湾',
  createTime: '3小时前',
  avatarUrl: '/storage/avatars/aming.jpg',
  nickName: '阿明',
  usersId: '8002',
  isAttention: 0,
  praiseNum: 4,
  commentNum: 1,
  isPraise: false,
  fishId: '11',
  fishName: '鲫鱼',
  fishImage: '/storage/fish/11.jpg',
  fishLength: '21.5',
  fishWeight: '0.4',
  awardContent: '',
  baseAwardContent: '',
  release: 0,
}

export const theirComment = {
  id: '601',
  pid: '',
  content: '用的什么饵',
  createTime: '半小时前',
  usersAvatar: '/storage/avatars/laochen.jpg',
  usersNickname: '老陈',
  usersId: '8003',
  inCity: '厦门',
  praise: 1,
  isPraise: false,
  subList: [],
}

export const catchHome = () => ({
  fishNum: 1,
  fishingNum: 2,
  provinceNum: 1,
  spotNum: 1,
  maxWeight: 1.2,
  maxCatchFishName: '鲫鱼',
  maxCatchFishImage: '/storage/fish/11.jpg',
  maxCatchRecordId: '502',
  latelyList: [
    {
      id: '502',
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
export const species = { id: '1011', fishId: '11', fishName: '鲫鱼', fishImage: '/storage/fish/11.jpg' }

export const speciesDetail = {
  fishName: '鲫鱼',
  fishImage: '/storage/fish/11.jpg',
  scientificName: 'Carassius auratus',
  localCommonNames: '喜头,鲫瓜子',
}

/** From the present hour on: warm, damp and windless. */
export function weather() {
  const thisHour = Math.floor(Date.now() / hour) * hour
  const hours = Array.from({ length: 24 }, (_, number) => new Date(thisHour + number * hour))
  const series = (entry: object) =>
    hours.map(time => ({
      datetime: `${formatDate(time, 'yyyy-MM-dd')}T${formatDate(time, 'HH:mm')}+08:00`,
      ...entry,
    }))
  const date = `${formatDate(new Date(), 'yyyy-MM-dd')}T00:00+08:00`
  return {
    realtime: {
      skycon: 'CLOUDY',
      temperature: 32,
      apparent_temperature: 38,
      humidity: 0.75,
      pressure: 100800,
      wind: { speed: 3.6, direction: 90 },
      precipitation: { local: { intensity: 0 } },
      visibility: 12,
      cloudrate: 0.8,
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
      skycon: series({ value: 'CLOUDY' }),
    },
    alert: { adcodes: [{ name: '福建省' }, { name: '厦门市' }, { name: '集美区' }] },
    forecast_keypoint: '未来两小时不会下雨',
  }
}
