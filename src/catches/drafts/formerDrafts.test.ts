import { expect, test } from 'vitest'
import { versionOf } from './catchDraft'
import { readStoredDraft } from './formerDrafts'

const row = { id: 'a', photos: ['/files/a.jpg'], content: '沙蚕', fishTime: 7000, edits: { content: 5 } }
const tried = { photo: '/files/a.jpg', fishTime: 7000 }

test.each([
  ['open', false, {}],
  ['queued', false, { isHandedOver: true }],
  ['queued', true, { isHandedOver: true, tried }],
  ['refused', true, { why: '描述太长', tried }],
  ['withdrawn', true, { end: 'withdrawn', tried }],
  ['published', false, { end: 'published' }],
])(
  'a draft that the last version has left %s, tried: %s, is %j',
  (is, isTried, {
    isHandedOver,
    ...expected
  }: {
    isHandedOver?: boolean
  }) => {
    const draft = readStoredDraft({
      ...row,
      state: { is, why: is === 'refused' ? '描述太长' : null },
      isTried,
    })!
    const none = { tried: undefined, end: undefined, why: undefined }
    expect(draft).toMatchObject({
      content: '沙蚕',
      edits: { content: 5 },
      isShared: true,
      ...none,
      ...expected,
    })
    expect(draft.handedOver).toEqual(isHandedOver ? versionOf(draft) : undefined)
  },
)
