/*
 * Checks that a row with a `state` is read by that state, whatever `handedOver` and `end` it also
 * carries, and that its content and edit times survive.
 */
import { expect, test } from 'vitest'
import { versionOf } from './catchDraft'
import { readStoredDraft } from './formerDrafts'

const row = { id: 'a', photos: ['/files/a.jpg'], content: '沙蚕', fishTime: 7000, edits: { content: 5 } }

test.each([
  ['open', false, { isWaiting: false }],
  ['queued', false, { isWaiting: true }],
  ['queued', true, { isWaiting: true }],
  ['refused', true, { isWaiting: false, why: '描述太长' }],
  ['withdrawn', true, { isWaiting: false, end: 'withdrawn' }],
  ['published', false, { isWaiting: false, end: 'published' }],
])('a draft that the last version has left %s, tried: %s, is %j', (is, isTried, expected) => {
  const state = { is, why: is === 'refused' ? '描述太长' : null }
  // The server had gone back to that version, which leaves in a row what it doesn't know.
  const left = { handedOver: { ...row, content: '蚯蚓' }, end: 'withdrawn' }
  // Both leftovers must be dropped: the queued rows expect 沙蚕 again, and the open one expects no
  // end.
  const draft = readStoredDraft({ ...row, ...left, state, isTried })!
  const { handedOver, tried, end, why } = draft
  // toEqual passes over undefined, so the table leaves out `end` and `why` where there is none.
  expect({ isWaiting: handedOver !== undefined, end, why }).toEqual(expected)
  expect(tried).toEqual(isTried ? { photo: '/files/a.jpg', fishTime: 7000 } : undefined)
  expect(handedOver ?? versionOf(draft)).toMatchObject({
    content: '沙蚕',
    edits: { content: 5 },
    isShared: true,
  })
})
