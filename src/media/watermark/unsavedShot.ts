import { readGcj02 } from '../../base/coordinates'
import { inTurn } from '../../base/inTurn'
import { number, oneOf, optional, type Reader, record, text, wholeNumber, yesNo } from '../../base/readers'
import { logWarning } from '../../platform/log'
import { RecordList } from '../../store/RecordList'
import { RecordParts } from '../../store/RecordParts'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { readBytes } from '../uploads/waitingPhotos'
import {
  colorPresets,
  type Shot,
  type WatermarkColorPreset,
  type WatermarkSettings,
} from './watermarkSettings'

export interface StampedPhoto {
  photo: Blob
  shot: Shot
  /** The place, where the phone has still looked for it when the photo was taken. */
  placed?: Promise<Omit<Shot, 'time'>>
  settings: WatermarkSettings
}

const readSettings: Reader<WatermarkSettings> = record({
  colorPreset: oneOf(...(Object.keys(colorPresets) as WatermarkColorPreset[])),
  customColour: optional(text),
  showTime: yesNo,
  showCoordinates: yesNo,
  showAddress: yesNo,
  showBrand: yesNo,
  leftFraction: optional(number),
  bottomFraction: optional(number),
})

const shots = new RecordList('unsaved_shots', {
  read: record({
    id: text,
    time: wholeNumber,
    position: optional(readGcj02),
    address: optional(text),
    accuracy: optional(number),
    settings: readSettings,
  }),
})
const photos = new RecordParts('unsaved_shot_photos', readBytes)

/** There is one at a time. */
const id = 'last'
const next = inTurn()

/** The photo that was taken last. It lies in no album until it is saved, and outlives the app until then. */
export const unsavedShot = {
  async find(): Promise<StampedPhoto | undefined> {
    await shots.load()
    const found = shots.get(id)
    const [bytes] = found ? await photos.of(id) : []
    if (!found || !bytes) return undefined
    const photo = new Blob([bytes], { type: 'image/jpeg' })
    const { time, position, address, accuracy, settings } = found
    return { photo, shot: { time: new Date(time), position, address, accuracy }, settings }
  },

  keep: ({ photo, shot: { time, position, address, accuracy }, settings }: StampedPhoto) =>
    next(async () => {
      const bytes = await photo.arrayBuffer()
      await store(write => {
        write.put(shots, { id, time: time.getTime(), position, address, accuracy, settings })
        write.putPart(photos, id, 0, bytes)
      })
    }),

  forget: () =>
    next(() =>
      store(write => {
        write.remove(shots, id)
        write.removeParts(photos, id)
      }),
    ),
}

/** On a full phone the photo can be saved all the same. */
const store = (collect: (write: RecordWrite) => void) =>
  writeRecords(collect).catch(error => logWarning('未能暂存刚拍的照片', error))
