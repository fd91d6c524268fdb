/*
 * Pins down how forgiving the species reader is with sloppy server answers: odd or missing fields
 * must not stop the rest from being read. The first test covers plain fields, the second the
 * splitting of texts and the nested fishing advice.
 */
import { expect, test } from 'vitest'
import { isProtected, readFishDetail } from './fishDetail'

test('a species of which little is known, and that oddly written, still opens', () => {
  const fish = readFishDetail({
    id: 7,
    fishName: '鲤鱼',
    fishImage: null,
    scientificName: 'null',
    maximumLength: '35.5',
    maximumWeight: 'unknown',
    protectedAnimal: '',
    habitat: 12,
    localCommonNames: ',，',
    fishingRelated: 'none',
  })!
  // Numbers and texts are accepted in each other's form: 7 becomes '7', '35.5' becomes 35.5 and 12
  // becomes '12'.
  expect(fish).toMatchObject({
    fishId: '7',
    fishName: '鲤鱼',
    fishImage: '',
    maximumLength: 35.5,
    habitat: '12',
  })
  // The word 'null' counts as no text. The matcher anything() fits whatever is neither null nor
  // undefined, so the negation demands that the name be missing.
  expect(fish).not.toMatchObject({ scientificName: expect.anything() })
  // Two commas with nothing between them give no names, and an empty protection mark does not
  // protect.
  expect([fish.localCommonNames, isProtected(fish)]).toEqual([[], false])
})

test('names part at every comma and line, advice at those of ASCII alone', () => {
  const { fishingRelated } = readFishDetail({
    fishingRelated: {
      baitSelection: '蚯蚓，红虫、玉米, 面饵\n',
      fishingTips: '早晚作钓，避开正午,, 阴天 ',
      bestFishingPeriod: { 适宜钓场: ['江河', null, 'null'], 天气: { 晴: ' ', 阴: '最好' } },
      fishingMethodList: [{ methodName: '台钓', method: { 钓具: { 主线: '1号', 子线: '' } } }, 'odd'],
    },
  })!
  // The full-width comma stays within the first tip, while the empty piece between two ASCII
  // commas vanishes. Blank weather, an empty line and the entry 'odd' are dropped without harming
  // their neighbours.
  expect(fishingRelated).toEqual({
    baitSelection: ['蚯蚓', '红虫', '玉米', '面饵'],
    fishingTips: ['早晚作钓，避开正午', '阴天'],
    suitableFishingSpots: [],
    bestFishingPeriod: { venues: ['江河'], weather: [['阴', '最好']] },
    methods: [{ methodName: '台钓', method: { gear: [['主线', '1号']] } }],
  })
})
