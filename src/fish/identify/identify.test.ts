/*
 * Follows a photo to a species: reading the service's candidates, sending the photo from the
 * camera model, and showing the selected candidate's detail in the result model. The network calls
 * are mocked, and the tests keep the resolve and reject functions of the promises so that they can
 * answer late or out of order. After such an answer `settled` gives the models time to react
 * before the check.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { pageStack } from '../../navigation/stack'
import { ApiException } from '../../net/errors'
import { deployment } from '../../platform/deployment'
import { serverCode } from '../../shared/serverCode'
import { fetchFishDetail, identifyFishPhoto } from '../api'
import { readFishDetail } from '../fishDetail'
import { fishIdentifyResultPage } from '../pages'
import { FishIdentifyCameraModel } from './FishIdentifyCameraModel'
import { FishIdentifyResultModel } from './FishIdentifyResultModel'
import { type IdentifyCandidate, readIdentifyCandidates } from './identifyCandidate'

/**
 * vitest moves `vi.mock` calls above the imports, so whatever their factories use has to be
 * hoisted too.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('../api')
vi.mock('../../media/camera/CameraModel', () => ({ CameraModel: class {} }))
vi.mock('../../platform/pictures/smallerImage', () => ({ smallerImage: async (photo: Blob) => photo }))
const info = vi.hoisted(() => vi.fn())
vi.mock('../../common/popups/toast', () => ({ showToast: toast }))
vi.mock('../../common/popups/dialogs', () => ({ showInfo: info }))

beforeEach(() => {
  vi.resetAllMocks()
  pageStack.pages = []
})

/**
 * A timer fires only after the pending promise callbacks have run, so a chain of them is finished
 * by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))
const candidate = (fishId: string) => ({ fishId, name: fishId }) as IdentifyCandidate

test('a candidate is read from wherever the service puts its names, and without an id it is none', () => {
  // The first record takes id 12 from its inner record before its own 99. The second has no id and
  // is dropped. In the third the text 'null' does not count as an id, so 7 is used, and the
  // unreadable score becomes 0.
  const read = readIdentifyCandidates([
    {
      fishId: 99,
      score: '0.87',
      fishName: '鲤',
      imageBk: { id: 12, pic: '/carp.jpg', classifyMu: '鲤形目', classifyKe: '鲤科' },
    },
    { fishName: '鲫鱼' },
    { id: 'null', fishId: 7, score: 'abc', name: '草鱼', image: { nameEn: 'Ctenopharyngodon idella' } },
  ])
  expect(read).toEqual([
    expect.objectContaining({
      fishId: '12',
      score: 0.87,
      name: '鲤',
      classification: '鲤形目 / 鲤科',
      pic: `${deployment.imageHost}/carp.jpg`,
    }),
    expect.objectContaining({ fishId: '7', score: 0, scientificName: 'Ctenopharyngodon idella' }),
  ])
  expect(readIdentifyCandidates([{ fishName: '鲫鱼' }])).toBeUndefined()
})

test('one photo is identified at a time, and a closed page hears nothing more of it', async () => {
  // Each call of the mock replaces both functions, so they settle the latest request.
  let answer = (_: IdentifyCandidate[]) => {}
  let fail = (_: Error) => {}
  vi.mocked(identifyFishPhoto).mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        answer = resolve
        fail = reject
      }),
  )
  const photo = new Blob(['photo'])
  const life = new PageLife()
  const model = new FishIdentifyCameraModel(life)
  void model.identify(photo)
  // Comes while the first request still waits for its answer, so it must not send another.
  void model.identify(photo)
  await settled()
  expect(identifyFishPhoto).toHaveBeenCalledOnce()
  answer([candidate('101')])
  await settled()
  expect(pageStack.top).toMatchObject({ handle: fishIdentifyResultPage, props: { photo } })
  expect(model.identifying.busy).toBe(false)

  void model.identify(photo)
  await settled()
  fail(new Error('没有认出这条鱼，请换张照片再试'))
  await settled()
  expect(toast.mock.calls).toEqual([['没有认出这条鱼，请换张照片再试']])

  void model.identify(photo)
  await settled()
  fail(new ApiException('照片上可能是河鲀', serverCode.dangerousFish))
  await settled()
  expect(info, 'a danger stays until it is read').toHaveBeenCalledWith('请注意', '照片上可能是河鲀')

  void model.identify(photo)
  await settled()
  life.end()
  fail(new Error('请求取消'))
  await settled()
  // One page from the first photo and one toast from the second: neither the danger, shown as a
  // dialog, nor the failure after `life.end()` may add to them.
  expect([pageStack.pages.length, toast.mock.calls.length]).toEqual([1, 1])
})

test('each candidate shows its own detail or failure, however late that of another comes', async () => {
  const answers = new Map<string, { give: (name: string) => void; fail: (error: Error) => void }>()
  vi.mocked(fetchFishDetail).mockImplementation(
    fishId =>
      new Promise((resolve, reject) => {
        answers.set(fishId, { give: fishName => resolve(readFishDetail({ fishName })!), fail: reject })
      }),
  )
  const { detail, select } = new FishIdentifyResultModel(new PageLife(), candidate('101'))
  select(candidate('102'))
  // This answer belongs to 101, which is no longer selected, so 102 must go on loading.
  answers.get('101')!.fail(new Error('网络异常'))
  await settled()
  expect(detail.status).toBe('loading')
  answers.get('102')!.give('鲤鱼')
  await settled()
  expect(detail.value?.fishName).toBe('鲤鱼')
  select(candidate('101'))
  expect([detail.status, detail.value]).toEqual(['loading', undefined])
  // Selecting 101 again has stored a new entry in the map, so this rejects the second request;
  // rejecting the first again would do nothing.
  answers.get('101')!.fail(new Error('网络异常'))
  await settled()
  expect(detail.status).toBe('failed')
})
