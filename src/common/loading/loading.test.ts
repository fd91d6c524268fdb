import { beforeEach, describe, expect, test } from 'vitest'
import { PageLife } from '../../navigation/PageLife'
import { overlays } from '../overlays/toast'
import { LoadState } from './LoadState'
import { Latest } from './latest'
import { OneAtATime } from './oneAtATime'
import { type ListPage, PagedList } from './PagedList'

const settled = () => new Promise(resolve => setTimeout(resolve, 0))

/** Answers when the test says so. */
function questions<T>() {
  const open: {
    asked: unknown
    signal: AbortSignal
    answer: (value: T) => void
    fail: (why: string) => void
  }[] = []
  const ask = (asked: unknown, signal: AbortSignal) =>
    new Promise<T>((answer, reject) =>
      open.push({ asked, signal, answer, fail: why => reject(new Error(why)) }),
    )
  return { open, ask }
}

let life: PageLife
beforeEach(() => {
  life = new PageLife()
  overlays.hideToast()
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
    open[1]?.answer('second')
    open[0]?.answer('first')
    await settled()
    expect(shown).toEqual(['second'])
    expect(open[0]?.signal.aborted).toBe(true)
  })

  test('and a closed page takes none', async () => {
    const { open, ask } = questions<string>()
    const shown: string[] = []
    void new Latest(life).run(
      signal => ask('', signal),
      answer => shown.push(answer),
    )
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
    expect([state.status, state.value, overlays.toast?.text]).toEqual(['loaded', 7, '请求超时'])
  })

  test('is asked for once at first, and keeps a change that is newer than the answer', async () => {
    const { open, ask } = questions<number>()
    const state = new LoadState(life, signal => ask('', signal))
    void state.refresh()
    expect(open).toHaveLength(1)
    open[0]?.answer(7)
    await settled()
    void state.refresh()
    state.show(8)
    open[1]?.answer(7)
    await settled()
    expect(state.value).toBe(8)
  })
})

describe('a paged list', () => {
  const pageOf = (from: number, pages = 3): ListPage<number> => ({
    items: Array.from({ length: 10 }, (_, index) => from + index),
    pages,
  })

  test('asks a failed page again, and each page once', async () => {
    const { open, ask } = questions<ListPage<number>>()
    const list = new PagedList<number>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.next()
    void list.next()
    expect(open.map(each => each.asked)).toEqual([1, 2])
    open[1]?.fail('请求超时')
    await settled()
    void list.next()
    open[2]?.answer(pageOf(10))
    await settled()
    expect(open.map(each => each.asked)).toEqual([1, 2, 2])
    expect(list.items).toHaveLength(20)
  })

  test('drops a running load for a new filter', async () => {
    const { open, ask } = questions<ListPage<number>>()
    const list = new PagedList<number>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.next()
    void list.restart()
    open[1]?.answer(pageOf(10))
    open[2]?.answer(pageOf(100, 1))
    await settled()
    expect(list.items[0]).toBe(100)
    expect(list.items).toHaveLength(10)
    expect([list.loading, list.more]).toEqual([undefined, false])
  })

  test('finishes a refresh before it goes on at its end', async () => {
    const { open, ask } = questions<ListPage<number>>()
    const list = new PagedList<number>(life, ask)
    open[0]?.answer(pageOf(0))
    await settled()
    void list.refresh()
    void list.next()
    open[1]?.answer(pageOf(100))
    await settled()
    expect([open.length, list.items[0]]).toEqual([2, 100])
  })

  test('asks for the next page when the first does not fill the screen', async () => {
    const { open, ask } = questions<ListPage<number>>()
    const list = new PagedList<number>(life, ask)
    open[0]?.answer({ items: [1], pages: 2 })
    await settled()
    open[1]?.answer({ items: [2], pages: 2 })
    await settled()
    expect(list.items).toEqual([1, 2])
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
  await settled()
  void tap()
  expect(open).toHaveLength(2)
})
