/*
 * Checks when mayShowStamps asks about photos whose stamp would tell a hidden place, and which
 * photos it then passes to `exchange`. The question is answered with false throughout, so a case
 * that asks must end with the draft held back and one exchange.
 */
import { expect, test, vi } from 'vitest'
import { askYesOrNo } from '../../common/popups/dialogs'
import { newDraft } from './catchDraft'
import { mayShowStamps } from './mayShowStamps'

vi.mock('../../common/popups/dialogs', () => ({ askYesOrNo: vi.fn(async () => false) }))

const fresh = ['local://a', 'local://watermark_b']
/**
 * The address doesn't show that a photo is stamped, so `stamped` names the one that is.
 */
const published = { catchId: '7', photos: ['/files/c.jpg', '/files/d.jpg'], stamped: ['/files/d.jpg'] }

test.each([
  ['a new photo at a hidden place', { photos: fresh }, ['local://watermark_b']],
  ['at a place that all may see', { photos: fresh, showLocation: true }, []],
  ['of a catch that nobody else sees', { photos: fresh, isShared: false }, []],
  ['that is out already', published, []],
  [
    'that is out, and only now hides its place',
    { ...published, edits: { showLocation: 1 } },
    ['/files/d.jpg'],
  ],
  ['that is out, and only now is shared', { ...published, edits: { isShared: 1 } }, ['/files/d.jpg']],
])('asks about a stamped photo %s: %j → %j', async (_, changes, exchanged) => {
  const exchange = vi.fn()
  // The cases share this mock, so its count starts anew for each; the false answer stays.
  vi.mocked(askYesOrNo).mockClear()
  const mayGo = await mayShowStamps(newDraft(changes), exchange)
  const isAsked = exchanged.length > 0
  expect([mayGo, vi.mocked(askYesOrNo).mock.calls.length]).toEqual([!isAsked, isAsked ? 1 : 0])
  expect(exchange.mock.calls).toEqual(isAsked ? [[exchanged]] : [])
})
