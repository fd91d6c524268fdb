/*
 * Plays server answers and taps against each other in `Marks`, with a new instance and the account
 * "li" before each test. What `asking` returns is taken when a question is put and handed in with
 * its answer, so the order of those calls decides which answers still count.
 */
import { runInAction } from 'mobx'
import { beforeEach, expect, test } from 'vitest'
import { openPreferences } from '../../store/preferences'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { Marks } from './Marks'

const signedInAs = async (id: string) => {
  await openPreferences(memoryStorage({ user_id: id, is_logged_in: 'true' }))
  runInAction(() => {
    session.token = id
  })
}
let marks: Marks
beforeEach(async () => {
  await signedInAs('li')
  marks = new Marks()
})

test('an answer to a question older than the tap does not undo the tap', async () => {
  const detail = marks.asking()
  const list = marks.asking()
  await marks.change('lake', async () => true)
  marks.learn(detail, 'lake', false)
  // Only the mark that was tapped resists the old list: "pier" is still learned from it.
  marks.learnAll(list, ['pier'])
  expect([marks.has('lake'), marks.has('pier')]).toEqual([true, true])
  // Asked after the tap, so a list without "lake" now takes its mark away.
  marks.learnAll(marks.asking(), ['pier'])
  expect(marks.has('lake')).toBe(false)
})

test('nothing is known until somebody tells; a whole list tells of everything', () => {
  marks.learn(marks.asking(), 'pier', true)
  expect([marks.has('pier'), marks.has('lake')]).toEqual([true, undefined])
  marks.learnAll(marks.asking(), [])
  expect([marks.has('pier'), marks.has('lake')]).toEqual([false, false])
})

test('another account knows nothing of it, however late an answer or a tap ends', async () => {
  const asked = marks.asking()
  marks.learn(asked, 'pier', true)
  await marks.change('lake', async () => {
    // The account changes while the tap is under way: it starts as "li" and ends as "wang".
    await signedInAs('wang')
    return true
  })
  marks.learnAll(asked, ['pier'])
  expect([marks.has('pier'), marks.has('lake')]).toEqual([undefined, undefined])
})

test('a second tap waits for the first; a refused one changes nothing', async () => {
  let sent = 0
  const refused = marks.change('lake', async () => {
    sent++
    throw new Error('操作失败，请重试')
  })
  // Comes while the first is still pending. Had its action run, `sent` would be 2.
  void marks.change('lake', async () => Boolean(++sent))
  await expect(refused).rejects.toThrow('操作失败')
  expect([sent, marks.has('lake'), marks.isChanging('lake')]).toEqual([1, undefined, false])
})
