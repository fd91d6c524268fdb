/*
 * Checks how the addresses of pictures are completed, given the suffix for a smaller size, and
 * gathered from loosely formed records.
 */
import { expect, test } from 'vitest'
import {
  absoluteImageUrl,
  collectImageUrls,
  imageUrl500,
  pictureUrls,
  thumbnailUrl200,
  uncutUrl500,
  withoutSize,
} from './imageUrl'

test.each([
  [' //host/a.jpg ', 'https://host/a.jpg'],
  ['/files/a.jpg', 'http://localhost:8080/files/a.jpg'],
  ['https://host/a.jpg', 'https://host/a.jpg'],
  ['a.jpg', 'a.jpg'],
  ['null', ''],
  [undefined, ''],
])('the whole address of %j is %j', (value, address) => {
  expect(absoluteImageUrl(value)).toBe(address)
})

// The address decides the suffix: one that contains "apic" gets the style parameter, others the
// path ending. An address that already carries a size comes back as it is, so a second call adds
// nothing.
test('each image host is asked for a smaller picture in its own way, and only once', () => {
  expect(thumbnailUrl200('https://apic.host/a.jpg')).toBe('https://apic.host/a.jpg?x-oss-process=style/x200')
  expect(imageUrl500('https://host/a.jpg')).toBe('https://host/a.jpg!/both/500x500')
  expect(imageUrl500('https://host/a.jpg!/both/200x200')).toBe('https://host/a.jpg!/both/200x200')
  expect(uncutUrl500('https://host/a.jpg')).toBe('https://host/a.jpg?x-oss-process=style/x500')
  expect(thumbnailUrl200('')).toBe('')
  for (const address of ['https://apic.host/a.jpg', 'https://host/a.jpg'])
    expect([withoutSize(thumbnailUrl200(address)), withoutSize(imageUrl500(address))]).toEqual([
      address,
      address,
    ])
  expect(thumbnailUrl200('blob:http://localhost/1')).toBe('blob:http://localhost/1')
})

test('the pictures of a record are collected from all its forms, each once', () => {
  const record = {
    picList: ' //h/a.jpg, , //h/b.jpg',
    commentPicList: null,
    images: [{ picUrl: '//h/a.jpg' }, { url: '//h/c.jpg', picUrl: '//h/d.jpg' }, '', 7, 'null'],
  }
  // The text list is split at its commas, a.jpg comes twice and counts once, url goes before
  // picUrl so that d.jpg is left out, and entries without an address are dropped.
  expect(collectImageUrls(record)).toEqual(['https://h/a.jpg', 'https://h/b.jpg', 'https://h/c.jpg'])
})

test('each picture of a list is found once, in whatever form it came', () => {
  const list = ['https://a.cn/1.png', { url: '', pic: '/2.png' }, { pic: 'https://a.cn/1.png' }, 4, null]
  expect(pictureUrls(list)).toEqual(['https://a.cn/1.png'])
  expect(pictureUrls('none')).toEqual([])
})
