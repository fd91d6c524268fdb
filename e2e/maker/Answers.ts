import * as samples from './samples'

interface Call {
  /** The documented fields; those with a question mark come only sometimes. */
  asks: string
  gives: (asked: URLSearchParams) => unknown
}

export const done = (data: unknown = null, msg = '操作成功') => ({ code: 100, msg, data })

const nothing = { code: 500, msg: '没有找到', data: null }

const pageOf = (records: object[]) => done({ records, current: 1, pages: 1, total: records.length })

/** What the server has been told, and what it answers. It keeps apart whatever has another number. */
export class Answers {
  /** The user's own, the last first. */
  catches: { id: string }[] = []
  private readonly cards: { id: string; hash: string | null }[] = []
  /** Of folders and what lies in them. */
  readonly changes: object[] = []
  private readonly reviews = new Map<string, object[]>([
    ['7 101', [samples.theirReview('水面开阔，路亚很爽')]],
    ['3 301', [samples.theirReview('老板每周都放鱼')]],
  ])
  private readonly followed = new Set<string>()
  /** What was said of a photo when its address was asked for. */
  private readonly signed: string[] = []

  readonly calls: Record<string, Call> = {
    'POST /v1/users/appLog': { asks: 'action title', gives: () => done() },
    'GET /v2/users/center': { asks: '', gives: () => done(samples.user) },
    'GET /v1/users/unreadMessageListNum': { asks: '', gives: () => done({ status0: 0 }) },

    'GET /v2/fisherMap/defaultMap': { asks: '', gives: () => done([samples.mapSource]) },
    'GET /v2/water/mapLayerDict': { asks: '', gives: () => done([]) },
    'GET /v1/fisherMap/newMapData': { asks: 'type maxLat minLat maxLon minLon', gives: () => done([]) },
    'GET /v1/waterAreas/queryBox': {
      asks: 'geomClass maxLat minLat maxLon minLon geometry zoom limit min_area?',
      gives: () => done({ type: 'FeatureCollection', features: [] }),
    },
    'GET /v1/banZone/bbox': { asks: 'minLng minLat maxLng maxLat zoom', gives: () => done([]) },
    'GET /v1/news/detail/1': { asks: '', gives: () => done({ id: 1, title: '公告', content: '' }) },
    'GET /v1/ipCoordinate': { asks: '', gives: () => done({ lat: 24.48, lon: 118.09 }) },
    'POST /v1/reGeo': { asks: 'lat lon', gives: () => done(samples.address) },
    'POST /v1/map/weather': { asks: 'lat? lon?', gives: () => done(samples.weather()) },

    'POST /v1/water/searchKeyword': {
      asks: 'cityCode lat lon keyword',
      gives: asked => done(samples.places.filter(({ name }) => name === asked.get('keyword'))),
    },
    'GET /v1/water/detail': {
      asks: 'waterId lat lon',
      gives: () => done({ ...samples.water, followed: this.followed.has('1 101') }),
    },
    'GET /v1/water/waterAreaHotSpotList': { asks: 'waterId lat lon', gives: () => done([]) },
    'GET /v1/water/waterAreaCatchList': { asks: 'waterId type fishId?', gives: () => done([]) },
    'GET /v1/water/spotBusinessDetailWater': {
      asks: 'spotBusinessId lat lon',
      gives: () => done({ ...samples.ground, followed: this.followed.has('3 301') }),
    },
    'GET /v1/water/setWaterFollowed': { asks: 'type ids', gives: asked => this.follow(asked) },
    'GET /v1/water//waterFollowedList': { asks: '', gives: () => this.followedPlaces() },
    'GET /v1/water/commentData': {
      asks: 'type id',
      gives: asked =>
        done({ rating: 4, commentTotal: this.reviewsOf(asked).length, ratingList: [], tagFrequency: {} }),
    },
    'POST /v1/water/commentPage': {
      asks: 'type id currentPage tag?',
      gives: asked => pageOf(this.reviewsOf(asked)),
    },
    'POST /v1/water/saveComment': {
      asks: 'id type rating content picList',
      gives: asked => this.review(asked),
    },

    'GET /v1/catch/fishDictData': {
      asks: '',
      gives: () => done({ hotList: [samples.species], allList: [samples.species] }),
    },
    'GET /v1/catch/getFishDetail': {
      asks: 'fishId',
      gives: asked => (asked.get('fishId') === samples.species.id ? done(samples.speciesDetail) : nothing),
    },
    'POST /v1/catch/friendsCatchFishPage': { asks: 'fishId currentPage', gives: () => pageOf([]) },
    'GET /v1/catch/getCatchDetail': { asks: 'id', gives: () => done(samples.theirCatch) },
    'GET /v1/catch/commentPage': {
      asks: 'currentPage orderBy pid id',
      gives: () => pageOf([samples.theirComment]),
    },
    'GET /v1/catch/homeData': { asks: '', gives: () => done(samples.catchHome()) },
    'GET /v1/catch/getFishCollectionBookData': { asks: '', gives: () => done({}) },
    'POST /v1/catch/catchRecordByFishPage': {
      asks: 'currentPage sort fishId? recordSpotId? month?',
      gives: () => pageOf(this.catches),
    },
    'POST /v1/catch/generateSignedUrl': {
      asks: 'path lon? lat? fishTime?',
      gives: asked => this.signPhoto(asked),
    },
    'POST /v1/catch/identifyFishUrl': { asks: 'url', gives: () => done([samples.species]) },
    'POST /v1/catch/save': {
      asks: `id? fishTime addressOpen fishId? fishList adCode adName address provinceCode provinceName cityCode cityName
        lon lat content fishLength? fishWeight? waterDepth? release shareFriends`,
      gives: asked => this.saveCatch(asked),
    },
    'GET /v1/catch/verifyHash': {
      asks: 'hash',
      gives: asked => done(this.cards.some(({ hash }) => hash === asked.get('hash'))),
    },
    'POST /v1/catch/saveChat': { asks: 'picList hashList', gives: asked => this.saveCard(asked) },
    'GET /v1/catch/getChat': {
      asks: 'ids',
      gives: asked => done(this.cards.filter(({ id }) => asked.get('ids')?.split(',').includes(id))),
    },
    'GET /v1/catch/shareChat': {
      asks: `id fishPic? hash? status? fishId? fishName? fishImage? fishLength? fishLengthEs? fishWeight? fishWeightEs?
        address lat lon adName? adCode? cityName? provinceName? cityCode? addressOpen? fishTime fishTimeUpdate? content?
        release shareFriends systemAvatar? systemNickname? detailId? maxFishLength? maximumWeight?`,
      gives: () => {
        this.catches = [{ id: '900' }, ...this.catches]
        return done({ catchRecordId: '900', stoneDes: 0 })
      },
    },
    'GET /v1/news/detail/10': { asks: '', gives: () => done({ id: 10, title: '指南', content: '' }) },
    'GET /v1/news/getGuideInfo': { asks: '', gives: () => done() },

    'GET /v1/map/sync/pull': { asks: 'limit cursor?', gives: () => this.pull() },
    'POST /v1/map/sync/push': { asks: 'clientRequestId deviceId ops', gives: asked => this.push(asked) },
  }

  /** Only who says the same of the photo as before may put it there. */
  takesPhoto(number: number, about: string): boolean {
    return this.signed[number] === about
  }

  private signPhoto(asked: URLSearchParams) {
    const about = ['lon', 'lat', 'fishTime'].map(name => asked.get(name) ?? '').join()
    const photo = `/storage/photos/${this.signed.push(about) - 1}.jpg`
    return done({ uploadUrl: `${photo}?signature=1`, imageUrl: photo })
  }

  private saveCatch(asked: URLSearchParams) {
    const id = asked.get('id') ?? String(700 + this.catches.length)
    const fishTime = Math.floor(Number(asked.get('fishTime')) / 1000)
    const saved = { ...samples.species, id, fishTime, fishPic: asked.get('fishList') }
    this.catches = [saved, ...this.catches.filter(each => each.id !== id)]
    return done()
  }

  private saveCard(asked: URLSearchParams) {
    const photo = { hash: asked.get('hashList'), fishPic: asked.get('picList') }
    const named = { ...samples.species, fishLength: 20, fishWeight: 0.3, status: 2 }
    const card = { ...named, ...photo, id: String(800 + this.cards.length) }
    this.cards.push(card)
    return done([card])
  }

  private reviewsOf = (asked: URLSearchParams) => this.reviews.get(subjectOf(asked, 'id')) ?? []

  private review(asked: URLSearchParams) {
    const written = {
      ...samples.theirReview(asked.get('content') ?? ''),
      id: '9100',
      nickName: samples.user.nickName,
    }
    this.reviews.set(subjectOf(asked, 'id'), [written, ...this.reviewsOf(asked)])
    return done()
  }

  /** Switches, and doesn't say to what. */
  private follow(asked: URLSearchParams) {
    const place = subjectOf(asked, 'ids')
    if (!this.followed.delete(place)) this.followed.add(place)
    return done()
  }

  private followedPlaces() {
    const ids = [...this.followed].map(subject => subject.split(' ')[1])
    return done(samples.followable.filter(({ id }) => ids.includes(id)))
  }

  private pull() {
    const nextCursor = String(this.changes.length)
    return { code: 0, msg: 'ok', data: { changes: [], conflicts: [], hasMore: false, nextCursor } }
  }

  /** Says that all went well without a code, and nothing of each change. */
  private push(asked: URLSearchParams) {
    this.changes.push(...JSON.parse(asked.get('ops') ?? '[]'))
    return { success: true, data: {} }
  }
}

/** "7 101" */
const subjectOf = (asked: URLSearchParams, id: 'id' | 'ids') => `${asked.get('type')} ${asked.get(id)}`
