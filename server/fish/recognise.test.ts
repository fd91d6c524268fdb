/*
 * Tries recogniseFish with drawn photos and with a local HTTP server in the place of the outside
 * service. Through nameOf each outcome becomes a string, either the id of the first species or the
 * message of the refusal, so that both are compared alike. One drawing office serves all tests and
 * closes after the last; stubbed settings are undone after each test, so the local address doesn't
 * outlive its own.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import sharp from 'sharp'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { withStampComment } from '../../src/shared/stampMark'
import { DrawingOffice } from '../drawing/DrawingOffice'
import { drawPhoto } from '../samples/album/drawPhoto'
import { photoNumbers, speciesOn } from '../samples/album/phonePhotos'
import { drawAvatar } from '../samples/avatars'
import { drawCatch } from '../samples/catches/drawCatch'
import { recogniseFish } from './recognise'

const office = new DrawingOffice()
afterAll(office.close)
afterEach(() => vi.unstubAllEnvs())

const nameOf = (photo: Uint8Array) =>
  recogniseFish(Buffer.from(photo), office).then(
    ([first]) => first!.fishId,
    (error: Error) => error.message,
  )
/** With three lines in the corner where the watermark camera writes its own. */
async function stamped(photo: Buffer) {
  const picture = await loadImage(photo)
  const canvas = createCanvas(picture.width, picture.height)
  const pen = canvas.getContext('2d')
  pen.drawImage(picture, 0, 0)
  pen.fillStyle = '#fff'
  // For a picture of 300 by 400 a line is 12.5 high and 200 wide, and the three begin 21.25, 42.5
  // and 63.75 above the lower edge.
  const line = Math.min(picture.width, picture.height) / 24
  for (const i of [1, 2, 3]) pen.fillRect(line, picture.height - 1.7 * i * line, 16 * line, line)
  return canvas.toBuffer('image/jpeg', 80)
}

/**
 * Compared as a whole, so it must be the same, character for character, as the refusal in
 * recogniseFish.
 */
const unknown = '没有认出是什么鱼，请换张照片再试。虾、蟹和贝类还不能识别'

test('knows the photos of the sample album again, stored anew and with a stamp, and refuses all others', async () => {
  const fromAlbum = photoNumbers.filter(number => speciesOn(number) && number % 5 === 0)
  for (const number of fromAlbum) {
    // Turned upright first, since the new JPEG no longer carries the orientation that the old one
    // may have noted.
    const photo = sharp(drawPhoto(number, 1_700_000_000)).autoOrient().resize(300).jpeg({ quality: 60 })
    expect(await nameOf(await stamped(await photo.toBuffer()))).toBe(speciesOn(number))
  }
  for (const id of ['101', '301']) expect(await nameOf(drawCatch(id, 700))).toBe(unknown)
})

test('refuses what is no fish, and what is no picture', async () => {
  const views = [3, 7, 11, 15, 19].map(number => drawPhoto(number, 1_700_000_000))
  const strangers = [...views, drawAvatar(1), drawAvatar(3), createCanvas(90, 60).toBuffer('image/jpeg')]
  const answers = await Promise.all(strangers.map(nameOf))
  // As a set, equal answers shrink to one, and a single different one would show.
  expect(new Set(answers)).toEqual(new Set([unknown]))
  expect(await nameOf(Buffer.from('no picture'))).toBe('只能上传图片文件')
})

test('a service that the settings name answers instead, and its failure is told', async () => {
  let answer = ''
  const says = (...matches: [scientificName: string, score: unknown][]) => {
    answer = JSON.stringify(matches.map(([scientificName, score]) => ({ scientificName, score })))
  }
  // Gets two entries for each request, so the comparison below also proves that there was just
  // one.
  const asked: (string | undefined)[] = []
  const service = createServer((request, reply) => {
    asked.push(request.headers.authorization, request.headers['content-type'])
    reply.end(answer)
  })
  await new Promise<void>(done => service.listen(0, done))
  vi.stubEnv('FISH_SERVICE', `http://localhost:${(service.address() as AddressInfo).port}/`)
  vi.stubEnv('FISH_SERVICE_KEY', 'secret')
  // Neither the small letter nor the score as text keeps the first from being found. The unknown
  // name is dropped, and 0.04 is too little even for a warning.
  says(['pagrus major', '0.8'], ['Nemo nemo', 0.3], ['Cyprinus carpio', 0.04], ['Takifugu niphobles', 0.04])
  expect(await recogniseFish(Buffer.from('photo'), office)).toEqual([{ fishId: '306', score: 0.8 }])
  expect(asked).toEqual(['Bearer secret', 'image/jpeg'])

  // The likeliest is a fish that the app doesn't know: the next one would be a wrong name.
  says(['Nemo nemo', 0.9], ['Pagrus major', 0.8])
  expect(await nameOf(Buffer.from('photo'))).toBe(unknown)
  // A Takifugu warns even from second place, with 0.3 behind 0.6.
  says(['Thamnaconus modestus', 0.6], ['Takifugu niphobles', 0.3])
  expect(await nameOf(Buffer.from('photo'))).toMatch('可能是河鲀。河鲀有剧毒')
  says(['Hucho taimen', 0.5])
  expect(await nameOf(Buffer.from('photo'))).toMatch('请立即放流')
  // Another photo would mean to touch it again; but a harmless fish that looks like it keeps its name.
  says(['Inimicus japonicus', 0.6], ['Sebastiscus marmoratus', 0.3])
  expect(await nameOf(Buffer.from('photo'))).toMatch('不要用手碰')
  says(['Sebastiscus marmoratus', 0.6], ['Inimicus japonicus', 0.3])
  expect(await nameOf(Buffer.from('photo'))).toBe('304')

  // One that bears its place goes to nobody else.
  asked.length = 0
  const photo = new Blob([new Uint8Array(drawCatch('306', 1))])
  // What it is named doesn't matter here, only that the service hears nothing.
  await nameOf(Buffer.from(await withStampComment(photo).arrayBuffer()))
  expect(asked).toEqual([])

  // This is no JSON, and must be told as a failure of the service rather than as an unknown fish.
  answer = 'out of order'
  expect(await nameOf(Buffer.from('photo'))).toBe('识鱼服务暂时不可用，请稍后重试')
  service.close()
})
