import { SharedRecords } from './SharedRecords'
import * as samples from './samples'

/**
 * Code 100 marks success, even where there are no data.
 */
export const done = (data: unknown = null, msg = '操作成功') => ({ code: 100, msg, data })

const nothing = { code: 500, msg: '没有找到', data: null }

/** Lists without entries are written so. */
const orNull = <T>(list: T[]) => (list.length > 0 ? list : null)

/** So many entries fit on a page. */
const page = 2

/**
 * With three records and two to a page there are two pages: the first shows two, the second one,
 * and a third is answered with code 500. An empty list gives no page at all but null data, and the
 * counts are written as text.
 */
const pageOf = (records: object[], asked: URLSearchParams) => {
  if (records.length === 0) return done()
  const current = Number(asked.get('currentPage'))
  const shown = records.slice((current - 1) * page, current * page)
  const pages = Math.ceil(records.length / page)
  if (current > pages) return nothing
  return done({
    records: shown,
    current: String(current),
    pages: String(pages),
    total: String(records.length),
  })
}

/**
 * What the server has been told, and what it answers. It keeps apart whatever has another number, and has sentences
 * of its own. To the other documented calls it says that there is nothing.
 */
export class Answers {
  /** The user's own, the last first. */
  catches: { id: string }[] = []
  /** What was told of them last, by their ids. */
  readonly told = new Map<string | null, Record<string, unknown>>()
  /**
   * The hash stays with the card, so that the same photo is known when it is asked about again.
   */
  private cards: { id: string; hash: string | null }[] = []
  /** Folders, what lies in them, and tracks. */
  readonly shared = new SharedRecords()
  /**
   * The key joins type and id. The sample water has its reviews under type 7 but is followed under
   * type 1, while the ground uses 3 for both.
   */
  private readonly reviews = new Map<string, { id: string; praise: boolean }[]>([
    [
      subject(7, samples.water.id),
      ['水面开阔，路亚很爽', '停车方便', '有树荫'].map((words, number) => samples.theirReview(words, number)),
    ],
    [subject(3, samples.ground.id), [samples.theirReview('老板每周都放鱼')]],
  ])
  /** Places and anglers. */
  private readonly followed = new Set<string>()
  /** Reviews that the user finds useful, and all that he follows. */
  get marks(): string[] {
    // Worked out anew at each reading, so it follows every switch of praise.
    const useful = [...this.reviews.values()].flat().filter(({ praise }) => praise)
    return [...useful.map(({ id }) => id), ...this.followed]
  }

  /** What was said of a photo when its address was asked for. */
  private readonly signed: string[] = []
  private polls = 0
  private saved = 0

  /**
   * An asterisk stands where the caller has replaced a changing part of the path. The entries are
   * functions, so they read the state at the time of the call and may use fields that are set
   * further down.
   */
  private readonly answers: Record<string, (asked: URLSearchParams) => unknown> = {
    'GET /v2/users/center': () => done(samples.user),
    'GET /v1/users/unreadMessageListNum': () => done({ status0: '0' }),
    'GET /v1/news/detail/*': () => done({ id: 1, title: '指南', content: '' }),
    'GET /v1/getUpToken/*': () => done({ url: '/storage/uploads', authorization: '凭证', policy: '许可' }),

    'GET /v2/fisherMap/defaultMap': () => done([samples.mapSource]),
    'GET /v1/waterAreas/queryBox': () => done({ type: 'FeatureCollection', features: [] }),
    'GET /v1/banZone/bbox': () => done({ type: 'FeatureCollection', features: [] }),
    'GET /v1/ipCoordinate': () => done({ lat: 24.48, lon: 118.09 }),
    'POST /v1/reGeo': () => done(samples.address),
    'POST /v1/map/weather': () => done(samples.weather()),

    'POST /v1/water/searchKeyword': asked =>
      done(orNull(samples.places.filter(({ name }) => name === asked.get('keyword')))),
    'GET /v1/water/detail': () =>
      done({ ...samples.water, followed: this.followed.has(subject(1, samples.water.id)) }),
    'GET /v1/water/spotBusinessDetailWater': () =>
      done({ ...samples.ground, followed: this.followed.has(subject(3, samples.ground.id)) }),
    'GET /v1/water/setWaterFollowed': asked => this.follow(subject(asked.get('type'), asked.get('ids'))),
    'GET /v1/plaza/attentionUsers': asked => this.follow(subject('angler', asked.get('id'))),
    'GET /v1/water//waterFollowedList': () => this.followedPlaces(),
    'GET /v1/water/commentData': asked => this.summary(this.reviewsOf(asked)),
    'POST /v1/water/commentPage': asked => pageOf(this.reviewsOf(asked), asked),
    'GET /v1/water/setPraiseComment': asked => this.praise(asked.get('commentId') ?? asked.get('id')),
    'POST /v1/water/saveComment': asked => this.review(asked),
    'GET /v1/water/waterQualityDetail': () => done(samples.qualityStation),
    'GET /v1/water/waterQualityRecordList': asked =>
      done(samples.qualityHistory(Number(asked.get('dayType')))),

    'GET /v1/catch/fishDictData': () => done({ hotList: [samples.species], allList: samples.dictionary }),
    'GET /v1/catch/getFishDetail': asked =>
      asked.get('fishId') === samples.species.id ? done(samples.speciesDetail) : nothing,
    'POST /v1/catch/friendsCatchFishPage': asked => pageOf([], asked),
    'GET /v1/catch/getCatchDetail': asked => done(this.told.get(asked.get('id')) ?? samples.theirCatch),
    'GET /v1/catch/commentPage': asked => pageOf([samples.theirComment], asked),
    'GET /v1/catch/homeData': () => done(samples.catchHome()),
    'GET /v1/catch/getFishCollectionBookData': () => done({}),
    'POST /v1/catch/catchRecordByFishPage': asked => pageOf(this.catches, asked),
    'POST /v1/catch/generateSignedUrl': asked => this.signPhoto(asked),
    'POST /v1/catch/identifyFishUrl': () => done([samples.species]),
    'POST /v1/catch/save': asked => this.saveCatch(asked),
    'GET /v1/catch/delete': asked => this.deleteCatch(asked.get('catchId')),
    'GET /v1/catch/verifyHash': asked => done(this.cards.some(({ hash }) => hash === asked.get('hash'))),
    'POST /v1/catch/saveChat': asked => this.saveCard(asked),
    'GET /v1/catch/getChat': asked => this.nameCards(asked.get('ids')!.split(',')),
    'GET /v1/catch/shareChat': () => {
      // Sharing puts a new catch at the head of the list, under the same id that the answer names.
      this.catches = [{ id: samples.idOf(900) }, ...this.catches]
      return done({ catchRecordId: samples.idOf(900), stoneDes: 0 })
    },

    'GET /v1/map/sync/pull': asked => this.shared.pull(Number(asked.get('cursor') ?? 0)),
    'POST /v1/map/sync/push': asked => this.shared.push(JSON.parse(asked.get('ops')!)),
    'POST /v1/map/track/points': asked => this.shared.pointsOf(asked.get('sessionIds')!.split(',')),
  }

  /**
   * A call that the table lacks counts as a success with null data.
   */
  to(call: string, asked: URLSearchParams): unknown {
    return this.answers[call]?.(asked) ?? done()
  }

  /** Only who says the same of the photo as before may put it there. */
  takesPhoto(number: number, about: string): boolean {
    // The number in the photo's address is its index in the list, so an unknown number matches
    // nothing.
    return this.signed[number] === about
  }

  private signPhoto(asked: URLSearchParams) {
    // Missing values leave their place empty: longitude 118.1 and latitude 24.4 without a time
    // give "118.1,24.4,". The upload must be described in the same order and form.
    const about = ['lon', 'lat', 'fishTime'].map(name => asked.get(name) ?? '').join()
    // Pushing returns the new length, so one less is the index of this entry. The first photo
    // becomes 0.jpg.
    const photo = `/storage/photos/${this.signed.push(about) - 1}.jpg`
    return done({ uploadUrl: `${photo}?signature=1`, imageUrl: photo })
  }

  private saveCatch(asked: URLSearchParams) {
    // With an id this is an edit. Only a new catch takes the next number, beginning at 700.
    const id = asked.get('id') ?? samples.idOf(700 + this.saved++)
    // The time arrives in milliseconds and is kept in whole seconds: 1700000000999 becomes
    // 1700000000.
    const fishTime = Math.floor(Number(asked.get('fishTime')) / 1000)
    const saved = { ...samples.species, id, fishTime, fishPic: asked.get('fishList') }
    // An edited catch moves to the front, and its older entry goes, so no id appears twice.
    this.catches = [saved, ...this.catches.filter(each => each.id !== id)]
    // Turning the parameters into an object keeps only the last of several photos, so the whole
    // list is read separately.
    this.told.set(id, { ...Object.fromEntries(asked), id, fishTime, picList: asked.getAll('fishList') })
    return done()
  }

  private deleteCatch(id: string | null) {
    this.catches = this.catches.filter(each => each.id !== id)
    this.told.delete(id)
    return done()
  }

  /** It looks at the photo only after it has answered. */
  private saveCard(asked: URLSearchParams) {
    const photo = { hash: asked.get('hashList'), fishPic: asked.get('picList') }
    // Status 1 is what a card has until it is named, when the answer says 2.
    const card = { ...photo, id: samples.idOf(800 + this.cards.length), status: '1' }
    this.cards = [...this.cards, card]
    return done([card])
  }

  /** Knows nothing of the cards when it is asked for the first time. */
  private nameCards(ids: string[]) {
    // The count is for the whole object and not for each card, so only the very first question
    // goes unanswered.
    if (++this.polls === 1) return done()
    const named = { ...samples.species, fishLength: '20', fishWeight: '0.3', status: '2' }
    const asked = this.cards.filter(({ id }) => ids.includes(id))
    // The sample species brings an id of its own, so the card's id is set last. The cards come in
    // the order in which they were saved, whatever the order of the ids asked for.
    return done(asked.map(card => ({ ...card, ...named, id: card.id })))
  }

  /**
   * A subject without reviews gives an empty list, which the callers turn into null data.
   */
  private reviewsOf = (asked: URLSearchParams) => this.reviews.get(reviewed(asked)) ?? []

  private summary({ length }: object[]) {
    // The rating is the same however many reviews there are; only the total follows the list.
    return length === 0 ? done() : done({ rating: '4', commentTotal: String(length), tagFrequency: null })
  }

  private review(asked: URLSearchParams) {
    // Starts from a sample review and replaces what makes it the user's own. The id is fixed, so a
    // second review would share it.
    const written = {
      ...samples.theirReview(asked.get('content') ?? ''),
      id: samples.idOf(9100),
      nickName: samples.user.nickName,
    }
    this.reviews.set(reviewed(asked), [written, ...this.reviewsOf(asked)])
    return done()
  }

  private praise(id: string | null) {
    // Changes the review in place, so the lists and the marks show it at once. An unknown id
    // changes nothing and is still answered as a success.
    for (const review of [...this.reviews.values()].flat())
      if (review.id === id) review.praise = !review.praise
    return done(null, '点赞状态已更新')
  }

  /** Switches, and doesn't say to what. */
  private follow(whom: string) {
    // Deleting tells whether the entry was there. If not, it is added, so the first call follows
    // and the second ends it.
    if (!this.followed.delete(whom)) this.followed.add(whom)
    return done(null, '关注状态已更新')
  }

  private followedPlaces() {
    // The id is the second word of each key. Anglers are in the same set, but only ids among the
    // sample places get through.
    const ids = [...this.followed].map(each => each.split(' ')[1])
    return done(orNull(samples.followable.filter(({ id }) => ids.includes(id))))
  }
}

/**
 * Numbers and text give the same key, so the 7 written above matches a "7" from a request.
 */
const subject = (type: unknown, id: unknown) => `${type} ${id}`
const reviewed = (asked: URLSearchParams) => subject(asked.get('type'), asked.get('id'))
