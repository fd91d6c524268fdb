/*
 * Drives the loading classes with requests that are answered by hand. `questions` gathers the
 * requests in `open`, in the order of asking, so that a test can answer the second before the
 * first, fail one or leave it waiting; `settled` then lets the callbacks run before the outcome is
 * checked. A new `life` for each test keeps the loads of one page apart from those of the next,
 * and the toast is cleared because some tests check whether one came. A test that moves the clock
 * has to give it back with `vi.useRealTimers`.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { text } from '../../base/readers'
import { ApiException } from '../../net/errors'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { PageLife } from '../PageLife'
import { popups } from '../popups/toast'
import { KeptQuestion } from './KeptQuestion'
import { Latest } from './Latest'
import { type Known, LoadState } from './LoadState'
import { OneAtATime } from './OneAtATime'
import { type ListPage, PagedList } from './PagedList'

/**
 * A timer of zero fires after the waiting promise callbacks, and those that they add in turn, have
 * run.
 */
const settled = () => new Promise(resolve => setTimeout(resolve, 0))

/** Answers when the test says so. */
function questions<T>() {
  // Entries stay here once answered, so the length counts all requests that went out. Where a
  // request is missing, `open[1]?.answer` does nothing, and the check that follows has to notice
  // it.
  const open: {
    asked: unknown
    signal: AbortSignal
    answer: (value: T) => void
    fail: (why: string) => void
  }[] = []
  // A promise runs its executor at once, so the request stands in `open` as soon as `ask` returns.
  // The signal is merely noted: an aborted request can still be answered, as a late answer from
  // the network might be.
  const ask = (asked: unknown, signal: AbortSignal) =>
    new Promise<T>((answer, reject) =>
      open.push({ asked, signal, answer, fail: why => reject(new Error(why)) }),
    )
  return { open, ask }
}

let life: PageLife
beforeEach(() => {
  life = new PageLife()
  popups.hideToast()
})

describe('the latest answer wins', () => {
  test('whatever the order in which they come', async () => {
    const { open, ask } = questions<string>()
    const latest = new Latest(life)
    const shown: string[] = []
    for (const word of ['鲈', '鲈鱼'])
      void latest.run(
        signal => ask(word, signal),
        answer => shown.push(answer),
      )
    // The newer question is answered first, then the older one, whose answer would replace it if
    // the last to arrive were to win.
    open[1]?.answer('second')
    open[0]?.answer('first')
    await settled()
    expect(shown).toEqual(['second'])
    // The overtaken call is told to stop as well, not just passed over.
    expect(open[0]?.signal.aborted).toBe(true)
  })

  test('and a closed page takes none', async () => {
    const { open, ask } = questions<string>()
    const shown: string[] = []
    void new Latest(life).run(
      signal => ask('', signal),
      answer => shown.push(answer),
    )
    // The run is still waiting when the page ends, so its answer arrives with nobody left to show
    // it to.
    life.end()
    open[0]?.answer('late')
    await settled()
    expect(shown).toEqual([])
    expect(open[0]?.signal.aborted).toBe(true)
  })
})

describe('a loaded thing', () => {
  test('tells why it failed, and loads at the next try', async () => {
    const { open, ask } = questions<number>()
    // The first request goes out by itself when the state is made, so `open[0]` is there without a
    // call to `reload`.
    const state = new LoadState(life, signal => ask('', signal))
    open[0]?.fail('网络异常，请稍后重试')
    await settled()
    expect([state.status, state.message]).toEqual(['failed', '网络异常，请稍后重试'])
    void state.reload()
    open[1]?.answer(7)
    await settled()
    expect([state.status, state.value]).toEqual(['loaded', 7])
  })

  test('stays on the screen when its refresh fails', async () => {
    const { open, ask } = questions<number>()
    const state = new LoadState(life, signal => ask('', signal))
    open[0]?.answer(7)
    await settled()
    void state.refresh()
    expect(state.value).toBe(7)
    open[1]?.fail('请求超时')
    await settled()
    // With a value on the screen, a failure leaves the status at `loaded` and is told in a toast,
    // unlike the first load above, which had nothing to show and became `failed`.
    expect([state.status, state.value, popups.toast?.text]).toEqual(['loaded', 7, '请求超时'])
  })

  test('that failed with all others tries again when the network is back, seen or not', async () => {
    // Both global functions lead to one target, on which the test can fire `online`. They are
    // bound to it because the methods of an `EventTarget` need their own `this`.
    const phone = new EventTarget()
    vi.stubGlobal('addEventListener', phone.addEventListener.bind(phone))
    vi.stubGlobal('removeEventListener', phone.removeEventListener.bind(phone))
    vi.useFakeTimers()
    const { open, ask } = questions<number>()
    const state = new LoadState(life, signal => ask('', signal))
    open[0]?.fail('网络不可用')
    // `settled` would wait for ever here, since its timer is faked too. Moving on by 0 ms runs the
    // callbacks instead.
    await vi.advanceTimersByTimeAsync(0)
    phone.dispatchEvent(new Event('online'))
    // The new try need not follow the event at once, but it has to go out within this second.
    await vi.advanceTimersByTimeAsync(1000)
    open[1]?.answer(7)
    await vi.advanceTimersByTimeAsync(0)
    vi.useRealTimers()
    vi.unstubAllGlobals()
    expect(state.value).toBe(7)
  })

  test('that has stood overnight is asked for anew when its page is shown again, a fresh one is not', async () => {
    const { open, ask } = questions<number>()
    const state = new LoadState(life, signal => ask('', signal))
    open[0]?.answer(7)
    await settled()
    life.showAgain()
    // The answer has just come, so showing the page again sends nothing.
    expect(open).toHaveLength(1)
    // Without fake timers this moves `Date` alone, so the real timer in `settled` still fires.
    vi.setSystemTime(Date.now() + 8 * 3_600_000)
    life.showAgain()
    open[1]?.answer(8)
    await settled()
    expect([state.value, state.since]).toEqual([8, undefined])
    // The moved clock stands still, so the answer 8 came at exactly this time, and `since` can be
    // compared to the millisecond below.
    const morning = Date.now()
    vi.setSystemTime(morning + 3_600_000)
    life.showAgain()
    // One hour was enough to ask again. The failure leaves 8 in place, now with the time at which
    // it came.
    open[2]?.fail('网络不可用')
    await settled()
    expect([state.value, state.since]).toEqual([8, new Date(morning)])

    const form = new LoadState(life, signal => ask('', signal), { subject: 'form', lasting: true })
    open[3]?.answer(9)
    await settled()
    vi.setSystemTime(Date.now() + 8 * 3_600_000)
    life.showAgain()
    vi.useRealTimers()
    // Four requests went out before: three for `state`, one for `form`. The fifth is from `state`,
    // which listens to the same `life`; the `lasting` form asks for nothing, even after eight
    // hours.
    expect([form.value, open.length]).toEqual([9, 5])
  })

  test('is asked for once at first, and keeps a change that is newer than the answer', async () => {
    const { open, ask } = questions<number>()
    const state = new LoadState(life, signal => ask('', signal))
    // The first load is still under way, and the refresh sends no second request.
    void state.refresh()
    expect(open).toHaveLength(1)
    open[0]?.answer(7)
    await settled()
    void state.refresh()
    // The refresh went out before this change, so its 7 tells of an older state and must not
    // replace the 8.
    state.show(8)
    open[1]?.answer(7)
    await settled()
    expect(state.value).toBe(8)
  })
})

describe('a loaded thing whose subject changes', () => {
  const open = (known?: (day: string) => Promise<Known<string> | undefined>) => {
    const server = questions<string>()
    const load = (signal: AbortSignal, day: string) => server.ask(day, signal)
    // Begins without a subject, so nothing is asked until a test names one.
    const state = new LoadState<string, string>(life, load, { subject: undefined, known })
    return { state, asked: server.open }
  }

  test('rests without one, and never shows the value of another', async () => {
    const { state, asked } = open()
    await state.refresh()
    expect([state.status, asked.length]).toEqual(['idle', 0])
    void state.turnTo('today')
    asked[0]?.answer('high')
    await settled()
    // The value goes at once, without waiting for the answer: 'high' belongs to today and would be
    // wrong under tomorrow.
    void state.turnTo('tomorrow')
    expect([state.status, state.value]).toEqual(['loading', undefined])
    // Tomorrow is already being loaded, so naming it again sends no third request.
    void state.turnTo('tomorrow')
    expect(asked).toHaveLength(2)
    // With the subject gone, the answer for tomorrow that comes next has no place and is dropped.
    void state.turnTo(undefined)
    asked[1]?.answer('low')
    await settled()
    expect([state.status, state.value]).toEqual(['idle', undefined])
  })

  test('shows at once what it has seen, with its time, until the answer comes', async () => {
    const { state, asked } = open()
    void state.turnTo('today')
    asked[0]?.answer('high')
    await settled()
    void state.turnTo('tomorrow')
    // Today was seen before, so 'high' is back at once with its time, while a third request,
    // `asked[2]`, fetches the newer value. The one for tomorrow is never answered.
    void state.turnTo('today')
    expect([state.value, state.since instanceof Date]).toEqual(['high', true])
    asked[2]?.answer('higher')
    await settled()
    expect([state.value, state.since]).toEqual(['higher', undefined])
  })

  test('leaves what is shown until the one chosen last has its value, or for good', async () => {
    // The phone has an answer for `kept` alone; for the other subjects a failed request leaves
    // nothing to fall back on.
    const { state, asked } = open(async day =>
      day === 'kept' ? { value: 'old', time: new Date(1) } : undefined,
    )
    void state.turnTo('week')
    asked.at(-1)!.answer('7')
    await settled()
    void state.moveTo('month')
    void state.moveTo('year')
    // `moveTo` changes `chosen` at once, while `subject` and `value` stay together on the week
    // until the new answer is there. `turnTo` would have cleared the value.
    expect([state.chosen, state.subject, state.value]).toEqual(['year', 'week', '7'])
    asked.at(-1)!.answer('365')
    // The answer for the month comes after that for the year, though it was chosen earlier, and is
    // dropped.
    asked.at(-2)!.answer('30')
    await settled()
    expect([state.chosen, state.subject, state.value]).toEqual(['year', 'year', '365'])

    void state.moveTo('month')
    // Nothing is kept for the month, so the choice goes back to the year, which is still shown.
    asked.at(-1)!.fail('')
    await settled()
    expect([state.chosen, state.value]).toEqual(['year', '365'])
    void state.moveTo('month')
    // Choosing the year again gives up the move to the month, so the late 30 may change neither
    // the choice nor the value.
    void state.moveTo('year')
    asked.at(-2)!.answer('30')
    await settled()
    expect([state.chosen, state.value]).toEqual(['year', '365'])
    void state.moveTo('kept')
    // This failure does not undo the move: the phone's own value takes the place of the answer,
    // with its old time.
    asked.at(-1)!.fail('')
    await settled()
    expect([state.chosen, state.value, state.since]).toEqual(['kept', 'old', new Date(1)])
  })

  test('falls back on what the phone kept, however fast the network fails', async () => {
    const time = new Date('2026-05-01T06:00:00+08:00')
    const { state, asked } = open(async day => {
      // Makes the phone slower than the network, so the failure is there before the kept value and
      // must not be final until the phone has been asked.
      await settled()
      return day === 'today' ? { value: 'kept', time } : undefined
    })
    const shown = async (day: string) => {
      void state.turnTo(day)
      asked.at(-1)?.fail('网络不可用')
      // The first wait is for the timer within `known`, the second for what its answer sets off.
      await settled()
      await settled()
      return [state.status, state.value, state.since]
    }
    expect(await shown('today')).toEqual(['loaded', 'kept', time])
    // What was kept for today must not serve for tomorrow, which ends as failed without a value.
    expect(await shown('tomorrow')).toEqual(['failed', undefined, undefined])
  })
})

/**
 * Keeps rows by key in memory. Each test makes its own, so no answer gets from one test to
 * another.
 */
function memoryRows() {
  const rows = new Map<string, unknown>()
  return {
    get: async (id: string) => rows.get(id),
    set: async (id: string, value: unknown) => void rows.set(id, value),
  }
}

test('what the server no longer has goes from the page and from the phone', async () => {
  await openPreferences(memoryStorage({ user_info: '{"id":"li"}' }))
  const answers = new KeptQuestion('catch', text, text, 5, {}, memoryRows())
  await answers.keep('7', Promise.resolve('a bass'))
  // Unlike the network failures above, a 404 says that the thing itself is gone. The kept 'a bass'
  // is therefore no substitute: `keep` removes it, and the state ends as failed.
  const ask = () => answers.keep('7', Promise.reject(new ApiException('渔获不存在或已删除', 404)))
  const state = new LoadState<string, string>(life, ask, { subject: '7', known: answers.known })
  await settled()
  await settled()
  expect([state.status, state.value, state.message]).toEqual(['failed', undefined, '渔获不存在或已删除'])
  expect(await answers.known('7')).toBeUndefined()
})

test('what phones have stored since the first version is read', async () => {
  await openPreferences(memoryStorage({ user_info: '{"id":"li"}' }))
  const rows = memoryRows()
  // The key joins the name of the question with the account, and the time is in milliseconds.
  // Phones hold rows of this form, so a change to the key or the fields must still be able to read
  // them.
  await rows.set('tips@li', [{ subject: 'one', answer: 'a tip', time: 1000 }])
  const answers = new KeptQuestion('tips', text, text, 2, {}, rows)
  expect(await answers.known('one')).toEqual({ value: 'a tip', time: new Date(1000) })
})

test('the last answers are kept for the account that asked, a few of each kind', async () => {
  const answers = new KeptQuestion('tips', text, text, 2, {}, memoryRows())
  const signIn = (id: string) => openPreferences(memoryStorage({ user_info: JSON.stringify({ id }) }))
  await signIn('li')
  const late = questions<string>()
  // Asked while `li` is signed in and answered under `wang`. The answer has to go to the account
  // that asked, not to the one present when it arrives.
  const asked = answers.keep('late', late.ask('', life.signal))
  for (const word of ['one', 'two']) await answers.keep(word, Promise.resolve(word))
  await signIn('wang')
  late.open[0]?.answer('for li')
  await asked
  await settled()
  expect(await answers.known('late')).toBeUndefined()
  await signIn('li')
  const found = await Promise.all(['late', 'two', 'one'].map(word => answers.known(word)))
  // There is room for two answers. 'one' and 'two' fill it, then the late answer comes in and
  // pushes out the oldest, 'one'.
  expect(found.map(each => each?.value)).toEqual(['for li', 'two', undefined])

  const askedByLi = answers.keep('two', late.ask('', life.signal))
  // Nobody is signed in when this answer comes, so it is not kept, and `li` later finds the former
  // 'two'. After the direct change to `wang` above, the late answer was still kept for `li`.
  await openPreferences(memoryStorage())
  late.open.at(-1)?.answer('for a guest')
  await askedByLi
  await signIn('li')
  expect((await answers.known('two'))?.value, 'his login had ended').toBe('two')
})

describe('a paged list', () => {
  type Item = { id: string }
  const itemsOf = (...ids: number[]): Item[] => ids.map(id => ({ id: String(id) }))
  // Ten items with ids that count up from `from`: `pageOf(0)` and `pageOf(10)` follow each other
  // without a gap, while `pageOf(8)` overlaps the first by two.
  const pageOf = (from: number, pages = 3, total?: number): ListPage<Item> => ({
    items: itemsOf(...Array.from({ length: 10 }, (_, index) => from + index)),
    pages,
    total,
  })

  test('asks a failed page again, and each page once', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.next()
    // Page 2 is already on its way, so this call sends nothing.
    void list.next()
    expect(open.map(each => each.asked)).toEqual([1, 2])
    open[1]?.fail('请求超时')
    await settled()
    // A failed page doesn't count as read: page 2 is asked for again, not page 3.
    void list.next()
    open[2]?.answer(pageOf(10))
    await settled()
    expect(open.map(each => each.asked)).toEqual([1, 2, 2])
    expect(list.items).toHaveLength(20)
  })

  test('drops a running load for a new filter', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.next()
    void list.reload()
    // This page belongs to the list before `reload` and must not be added to the new one, which
    // has a single page and so ends with `more` false.
    open[1]?.answer(pageOf(10))
    open[2]?.answer(pageOf(100, 1))
    await settled()
    expect(list.items[0]?.id).toBe('100')
    expect(list.items).toHaveLength(10)
    expect([list.loading, list.more]).toEqual([undefined, false])
  })

  test('finishes a refresh before it goes on at its end', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.refresh()
    // Does nothing while the refresh runs, since a second page of the old list would not fit
    // behind a new first page.
    void list.next()
    open[1]?.answer(pageOf(100))
    await settled()
    expect([open.length, list.items[0]?.id]).toEqual([2, '100'])
  })

  test('reads again as far as it was read, so that nobody loses his place', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.next()
    open[1]?.answer(pageOf(10))
    await settled()
    void list.renew()
    open[2]?.answer(pageOf(1))
    // Both pages are asked for together: this request is already there before the callbacks of the
    // one above have run. One entry has gone at the top, so the pages now hold 1 to 10 and 11 to
    // 20.
    open[3]?.answer(pageOf(11))
    await settled()
    expect([open.map(each => each.asked), ids(list)]).toEqual([[1, 2, 1, 2], upTo(20).slice(1)])
    // Reading again has not moved the place, so page 3 follows.
    void list.next()
    expect(open.at(-1)?.asked).toBe(3)
  })

  test('says when the user’s wish for the newest fails, and by itself only shows its age', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    const came = Date.now()
    vi.setSystemTime(came + 3_600_000)
    void list.renew()
    open[1]?.fail('请求超时')
    await settled()
    vi.useRealTimers()
    // The answer came a moment before `came` was read, on the running clock, so the times are
    // compared loosely: a precision of -4 allows 5000 ms.
    expect([popups.toast, ids(list), list.since?.getTime()]).toEqual([
      undefined,
      upTo(9),
      expect.closeTo(came, -4),
    ])
    // The same failure as above, but `refresh` stands for the user's own wish, so a toast tells of
    // it. The items stay in both cases.
    void list.refresh()
    open[2]?.fail('请求超时')
    await settled()
    expect([popups.toast?.text, ids(list)]).toEqual([expect.any(String), upTo(9)])
  })

  test('asks for the next page when the first does not fill the screen', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer({ items: itemsOf(1), pages: 2 })
    await settled()
    // Nobody called `next`: after a first page with one item, the list has asked for the second by
    // itself.
    open[1]?.answer({ items: itemsOf(2), pages: 2 })
    await settled()
    expect(list.items).toEqual(itemsOf(1, 2))
  })

  // Tests further up use these two as well, which works because their bodies run after the whole
  // `describe` has been set up.
  const ids = (list: PagedList<Item>) => list.items.map(({ id }) => Number(id))
  // Includes `last`, so `upTo(9)` gives ten ids.
  const upTo = (last: number) => Array.from({ length: last + 1 }, (_, index) => index)

  test('shows nothing twice when something new pushed it to the next page', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const list = new PagedList<Item>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.next()
    // Two new entries have pushed 8 and 9 on to the second page. They are known by their ids and
    // left out, so 0 to 17 remain.
    open[1]?.answer(pageOf(8))
    await settled()
    expect(ids(list)).toEqual(upTo(17))
  })

  test.each(['here', 'elsewhere'])('skips nothing when an entry was removed %s', async where => {
    let entries = upTo(29)
    const list = new PagedList<Item>(life, async page => ({
      items: itemsOf(...entries.slice((page - 1) * 10, page * 10)),
      pages: Math.ceil(entries.length / 10),
      total: entries.length,
    }))
    await settled()
    // Page 2 now holds 11 to 20, so going on by page number alone would miss 10. The number of
    // pages is still 3; what changes in the answer is `total`, from 30 to 29.
    entries = entries.slice(1)
    if (where === 'here') list.change(({ id }) => id === '0')
    while (list.more) {
      await list.next()
      await settled()
    }
    // An entry removed elsewhere stays on the screen, as nobody told the list to drop 0; what
    // matters is that 10 isn't missing.
    expect(ids(list)).toEqual(where === 'here' ? entries : upTo(29))
  })

  test('shows what the phone kept, to its end, until the answer comes', async () => {
    const { open, ask } = questions<ListPage<Item>>()
    const time = new Date(1)
    // Page 1 gives 0 to 9 and page 2 gives 10 to 19, the last of the two.
    const list = new PagedList<Item>(life, ask, async page => ({ value: pageOf(page * 10 - 10, 2), time }))
    await settled()
    expect([list.status, ids(list), list.since]).toEqual(['loaded', upTo(9), time])
    open[0]?.fail('网络不可用')
    await settled()
    // The server has failed, so the second page comes from the phone as well, and no further
    // request goes out.
    await list.next()
    expect([ids(list), list.more, open.length]).toEqual([upTo(19), false, 1])
    void list.refresh()
    // The fresh first page replaces both kept ones, and the age goes with them. Joined to the old
    // second page, it would mix two states of the list.
    open[1]?.answer(pageOf(100))
    await settled()
    expect([list.items[0]?.id, list.items.length, list.since]).toEqual(['100', 10, undefined])
  })

  test('ends when the server gives the same page for ever', async () => {
    let asked = 0
    const list = new PagedList<Item>(life, async () => {
      asked++
      // The ids 0 to 9 come again with each page, so a list that went by `pages` alone would ask a
      // million times. The check leaves open how many tries pass before it gives up.
      return pageOf(0, 1_000_000)
    })
    await settled()
    await list.next()
    await settled()
    expect([list.more, asked < 10]).toEqual([false, true])
  })
})

test('a second tap does nothing until the first is answered', async () => {
  const { open, ask } = questions<void>()
  const follow = new OneAtATime()
  const tap = () => follow.run(() => ask('follow', life.signal))
  void tap()
  void tap()
  expect(open).toHaveLength(1)
  open[0]?.answer()
  // The answer frees the next tap through promise callbacks, so a tap straight after `answer`
  // would still be ignored.
  await settled()
  void tap()
  expect(open).toHaveLength(2)
})
