/*
 * Checks what changedDraft derives from a change: the sizes it estimates, the handed-over version
 * it renews or takes back, and the edits it dates. Each call gives a new draft and leaves the one
 * passed in as it was, so cases branch from a common draft such as `named` or `known`. Edits are
 * compared by their keys alone, since their times come from the clock.
 */
import { expect, test } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { type CatchDraft, newDraft, versionOf } from './catchDraft'
import { changedDraft } from './changedDraft'

const crucian = { fishId: '101', fishName: '鲫鱼', fishImage: '', fishLength: 18, fishWeight: 0.12 }
/**
 * Clears the estimate flag along with the value, because estimates() replaces a number only while
 * its flag is set.
 */
const measured = (key: 'fishLength' | 'fishWeight', value: number) => ({ [key]: value, [`${key}Es`]: false })
const sizeOf = ({ fishLength, fishWeight }: CatchDraft) => [fishLength, fishWeight]

test('length and weight follow each other until both are taken, and are a usual fish’s before', () => {
  const named = changedDraft(newDraft(), { fish: crucian })
  expect(sizeOf(named)).toEqual([18, 0.1])
  const byLength = [38, 10, 19].map(length => changedDraft(named, measured('fishLength', length)))
  expect(byLength.map(sizeOf)).toEqual([
    [38, 1.1],
    [10, 0.1],
    [19, 0.1],
  ])
  // 0.96 is eight times the usual 0.12, so the length doubles from 18 to 36. Only an estimated
  // weight is made rough, as 0.12 became 0.1 above.
  const weighed = changedDraft(named, measured('fishWeight', 0.96))
  expect(sizeOf(weighed)).toEqual([36, 0.96])
  expect(sizeOf(changedDraft(weighed, measured('fishLength', 30)))).toEqual([30, 0.96])
  expect(sizeOf(changedDraft(weighed, { content: '沙蚕' }))).toEqual([36, 0.96])
})

test('what is changed on a card that waits goes along, but a stamp must not tell a place that is hidden by then', () => {
  const waiting = (photo: string) => {
    const draft = newDraft({ photos: [photo], showLocation: true, card: { hash: 'a', isNamed: true } })
    return { ...draft, handedOver: versionOf(draft) }
  }
  const [plain, stamped] = [waiting('local://a'), waiting('local://watermark_a')]
  expect(changedDraft(stamped, { content: '沙蚕' }).handedOver).toMatchObject({ content: '沙蚕' })
  expect(changedDraft(plain, { showLocation: false }).handedOver).toMatchObject({ showLocation: false })
  // The version is taken back only if the place was shown, is now hidden and a stamped photo
  // remains.
  expect(changedDraft(stamped, { showLocation: false }).handedOver).toBeUndefined()
})

test('once the server may know a catch, it hears what was changed, and a place with whether it is shown', () => {
  const place = { position: gcj02(24.43, 118.1) }
  const partsOf = (draft: CatchDraft, changes: Partial<CatchDraft>) =>
    Object.keys(changedDraft(draft, changes).edits).toSorted()
  const moved = { place: { position: gcj02(24.5, 118.2) } }
  expect(partsOf(newDraft(), { content: '沙蚕' })).toEqual([])
  const known = newDraft({ tried: {}, place, photos: ['a'] })
  expect(partsOf(known, { content: '沙蚕', photos: ['b'] })).toEqual(['content', 'photos.a', 'photos.b'])
  // The place stays hidden here, so moving it counts as hiding it anew.
  expect(partsOf(known, moved)).toEqual(['place', 'showLocation'])
  expect(partsOf(known, { showLocation: true })).toEqual(['place', 'showLocation'])
  const shown = { ...known, showLocation: true }
  expect(partsOf(shown, moved)).toEqual(['place'])
  expect(partsOf(shown, { showLocation: false })).toEqual(['showLocation'])
})
