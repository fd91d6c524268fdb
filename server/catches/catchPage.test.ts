/*
 * Runs the page of one catch, with its praises, comments and menu, against a server in the same
 * process. One angler publishes straight into the server's store, another looks on through the
 * app's own models, and the tests compare what the page shows with what the server holds. The
 * phone is new for each test while the server stays, so each test publishes catches of its own.
 * The fake IndexedDB is imported first, to be there before any module of the app loads.
 */
import 'fake-indexeddb/auto'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { CatchDetailModel } from '../../src/catches/detail/CatchDetailModel'
import type { AnsweredWords, CatchComment } from '../../src/catches/detail/catchComment'
import { authorOf } from '../../src/catches/detail/catchDetail'
import { catchActions } from '../../src/catches/detail/catchMenu'
import { catchPraises, commentPraises } from '../../src/catches/praises'
import { catchChanges } from '../../src/caught/catchChanges'
import { PageLife } from '../../src/common/PageLife'
import { popups } from '../../src/common/popups/toast'
import { followedAnglers, restrictAngler, toggleFollow } from '../../src/community/anglers'
import { session } from '../../src/store/session'
import { startAppOnServer } from '../appOnServer.testing'

// Vitest lifts this above the imports, so the app's modules already get the empty module when they
// load.
vi.mock('../../src/common/popups/dialogs', () => ({}))

const server = await startAppOnServer()
afterAll(() => server.close())
/**
 * Without an implementation of its own the spy lets each call through and only records it, which
 * the test of a deleted catch counts.
 */
const calls = vi.spyOn(globalThis, 'fetch')
const [admin, li, wang] = [10001, 10002, 10003]

const publish = () =>
  server.catches.publish({
    userId: li,
    speciesId: '301',
    position: wgs84(24.385, 118.165),
    fishTime: Date.now(),
  })

let life: PageLife

async function open(id: number) {
  const model = new CatchDetailModel(life, String(id))
  // Throws until both the catch and its comments are loaded; `waitFor` tries again as long as it
  // throws.
  const loaded = () => expect([model.detail.status, model.comments.list.status]).toEqual(['loaded', 'loaded'])
  // The first question of all makes the sample catches.
  await vi.waitFor(loaded)
  // `shown` is a function because a refresh may put another value in place of the first.
  return { model, shown: () => model.detail.value! }
}

beforeEach(async () => {
  life = new PageLife()
  await server.newPhone()
  await server.signIn(wang)
})
afterEach(() => life.end())

test('a praise and a follow show with the tap, on every page, and go back when the server refuses', async () => {
  const id = publish()
  // Only the first page is tapped. The second shows whether the state is shared between pages.
  const [first, second] = [await open(id), await open(id)]
  const look = ({ shown }: typeof first) => [
    catchPraises.has(shown()),
    catchPraises.count(shown()),
    followedAnglers.has(authorOf(shown())),
  ]
  // Kept without awaiting, so that the look below falls between the taps and their answers.
  const taps = [first.model.praise(first.shown()), toggleFollow(authorOf(first.shown()))]
  // The server has not answered by then.
  await new Promise(setImmediate)
  expect([look(first), look(second)]).toEqual([
    [true, 1, true],
    [true, 1, true],
  ])
  await Promise.all(taps)
  // The server's number now includes this praise. The count must stay 1: adding the own praise on
  // top again would show 2.
  await second.model.loads.refresh()
  expect([look(first), look(second)]).toEqual([
    [true, 1, true],
    [true, 1, true],
  ])

  const gone = publish()
  const late = await open(gone)
  // Deleted behind the back of a loaded page, so the praise shows at first and has to be taken
  // back once the refusal comes.
  server.catches.remove(gone)
  await late.model.praise(late.shown())
  expect([popups.toast?.text, catchPraises.has(late.shown())]).toEqual(['渔获不存在或已删除', false])
})

test('whoever followed an angler already still does after a tap as a guest', async () => {
  const { shown } = await open(publish())
  // The first tap follows. After the change of phone the same tap must not turn into an unfollow,
  // though the server already has the follow.
  await toggleFollow({ id: String(admin) })
  await server.newPhone()
  await server.signIn(wang)
  // This phone has not heard of it yet.
  await toggleFollow({ id: String(admin) })
  expect(followedAnglers.has({ id: String(admin) })).toBe(true)
  expect(server.anglers.isFollowed(admin, server.users.find(wang))).toBe(true)
  expect(shown().usersId).toBe(String(li))
})

test('an answer stands below its comment and speaks to whose words it answers; a refused one keeps its own', async () => {
  const { model } = await open(publish())
  const { comments } = model
  const say = async (words: string, answered?: AnsweredWords) => {
    await comments.compose(answered)
    comments.write(words)
    await comments.send()
  }
  await say('  ')
  expect([popups.toast?.text, comments.composing]).toEqual(['请填写内容', true])
  await say('用什么饵？')
  await vi.waitFor(() => expect(comments.list.items).toHaveLength(1))
  const [question] = comments.list.items
  // Without `by` the answer speaks to the comment itself; with it, to another answer below the
  // same comment.
  const answersTo = (comment: CatchComment, by: AnsweredWords['by'] = comment) => ({ comment, by })
  // Reads the list anew at each call, since sending changes it.
  const answers = () => comments.list.items[0]!.replies.map(each => [each.remindUserNickname, each.content])
  await server.signIn(li)
  await say('沙蚕', answersTo(question!))
  await vi.waitFor(() => expect(answers()).toEqual([['集美小潮', '沙蚕']]))
  await server.signIn(wang)
  const [answer] = comments.list.items[0]!.replies
  await say('谢谢', answersTo(question!, answer))
  await vi.waitFor(() => expect(answers()[1]).toEqual(['环岛路阿海', '谢谢']))
  expect(comments.list.items[0]!.replies.map(comments.signOf)).toEqual(['作者', undefined])
  // The question and its two answers make 3, though the list itself has a single item.
  expect(comments.total).toBe(3)
  await comments.praise(comments.list.items[0]!)
  expect(commentPraises.count(comments.list.items[0]!)).toBe(1)

  await server.signIn(admin)
  await restrictAngler(String(wang), '禁言')
  await server.signIn(wang)
  await say('再见', answersTo(question!))
  // Opening the composer again for the same comment must find the refused words still there.
  await comments.compose(answersTo(question!))
  expect([comments.content, comments.composing, popups.toast?.text]).toEqual([
    '再见',
    true,
    '您已被禁言，暂时不能评论',
  ])
})

test('a page that finds its catch deleted tells the lists below once, and asks no more itself', async () => {
  const id = publish()
  const { model } = await open(id)
  server.catches.remove(id)
  const before = catchChanges.count
  await model.detail.renew()
  // Cleared only after the renewal, whose own question to the server is not to be counted. The
  // wait that follows gives a late question time to show itself.
  calls.mockClear()
  await new Promise(done => setTimeout(done, 100))
  expect([model.detail.isGone, catchChanges.count - before, calls.mock.calls.length]).toEqual([true, 1, 0])
})

test('the menu offers what the server allows', async () => {
  expect(catchActions(String(wang))).toEqual(['编辑', '删除'])
  expect(catchActions(String(li))).toEqual(['回复'])
  await server.signIn(admin)
  // The menu goes by what the phone's session knows of the user, so the role is merged into it
  // here.
  await session.mergeUserInfo(session.userId, { admin: 1 })
  expect(catchActions(String(li))).toContain('封禁')
  await session.logout()
  expect(catchActions('')).toEqual(['回复'])
})
