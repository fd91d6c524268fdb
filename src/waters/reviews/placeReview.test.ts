/*
 * Checks that the review readers cope with the different field names and loose types that the
 * server sends, and that unusable values are dropped instead of failing the whole answer.
 */
import { expect, test } from 'vitest'
import { readPlaceReview, readReviewPage, readReviewSummary } from './placeReview'

test('a review is read in whatever form its kind of place sends it', () => {
  const water = {
    id: 7,
    nickName: '阿海',
    usersLeve: '3',
    rating: '4.5',
    tags: '水清,, 水清 ,安静',
    praise: true,
  }
  // The rating 4.5 is rounded down to 4, the repeated tag counts once after trimming, and the
  // `null` among the pictures is skipped.
  expect(readPlaceReview({ ...water, picList: ['/a.jpg', null], praiseNum: '5' })).toMatchObject({
    id: '7',
    level: 3,
    rating: 4,
    tags: ['水清', '安静'],
    praised: true,
    praiseNum: 5,
    photos: [expect.stringMatching(/\/a\.jpg$/)],
  })
  const ground = {
    id: '8',
    userName: 'null',
    score: 9,
    tagList: ['好停车', '', null],
    picList: 'x',
    praise: 'TRUE',
  }
  // A score of 9 is cut to 5, and a missing `praiseNum` becomes 0.
  expect(readPlaceReview(ground)).toMatchObject({ rating: 5, tags: ['好停车'], praised: true, praiseNum: 0 })
  expect(readPlaceReview({ id: 9, rating: 0 })?.rating).toBeUndefined()
  // Only the last record has an id, and without one a review is not read.
  expect(readReviewPage({ records: [{ content: '没有编号' }, 4, { id: 1 }] })?.items).toHaveLength(1)
})

test('figures that make no sense stay out of the summary', () => {
  const summary = readReviewSummary({
    rating: '4.46',
    commentTotal: 7,
    ratingList: [{ ratingType: '4', ratingNum: '7' }, { ratingType: 6, ratingNum: 3 }, 'odd'],
    tagFrequency: { 人多: 1, ' ': 9, 安静: '3' },
  })
  expect(summary).toMatchObject({ average: 4.46, total: 7, tags: [{ tag: '安静' }, { tag: '人多' }] })
  // Counts run from 5 stars down, so the 7 for four stars stands second. Type 6 matches no row,
  // and the text entry is skipped.
  expect(summary?.counts.map(({ count }) => count)).toEqual([0, 7, 0, 0, 0])
  expect(readReviewSummary({ rating: 0, commentTotal: 0 })?.average).toBeUndefined()
})
