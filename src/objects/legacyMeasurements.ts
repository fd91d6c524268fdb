/*
 * Reads the old measurement list from the preferences, turns each usable entry into a map object
 * and writes the new ones in one go. A note in a second preference ends the work at once on later
 * starts. Entries pass through a tolerant reader first, and what it refuses, or what has too few
 * points, is left out.
 */
import { convertCoordinates, readGcj02 } from '../base/coordinates'
import {
  anyRecord,
  anyText,
  type LooseRecord,
  listOf,
  oneOf,
  optional,
  orElse,
  record,
  text,
  wholeMap,
  wholeNumber,
} from '../base/readers'
import { preference } from '../store/preferences'
import { changedHere, newOperationId } from '../store/syncMeta'
import { writeRecords } from '../store/writeRecords'
import { type MapObject, usualFields } from './mapObject'
import { mapObjects } from './mapObjectStore'
import { fewestPoints } from './measure/measureMath'
import { kindNames, measureStyleOf, objectTypes, storedShape, withoutReturn } from './measure/measureRecord'

const legacy = preference('mapMeasureRecords', listOf(anyRecord, wholeMap), [])
const state = preference('mapObjectMigrationState', text)
const migrated = 'legacyMeasureV1Migrated'

/** Makes own objects of the measurements that older versions kept in a list of their own, once. */
export async function migrateLegacyMeasurements() {
  // The note has the time after it, as in "legacyMeasureV1Migrated@5000", so it is searched for
  // and not compared.
  if (state.get()?.includes(migrated)) return
  const now = Date.now()
  await mapObjects.load()
  // An entry without an id gets one from time and index: the third at 5000 becomes
  // "legacy_measure_5000_2".
  const objects = legacy.get().flatMap((entry, index) => asMapObject(entry, `${now}_${index}`, now) ?? [])
  await writeRecords(write => {
    for (const object of objects) {
      // It came with an earlier start that was ended before the note below.
      if (mapObjects.get(object.id)) continue
      const syncMeta = changedHere(undefined, newOperationId('upsert'), Object.keys(object))
      write.put(mapObjects, { ...object, syncMeta })
    }
  })
  // Noted after the write, so that a start which ends in between tries again instead of losing the
  // measurements.
  await state.set(`${migrated}@${now}`)
}

const readLegacy = record({
  id: optional(text),
  mode: oneOf('distance', 'area'),
  /** In GCJ-02. */
  points: listOf(readGcj02, wholeMap),
  name: optional(anyText),
  description: orElse(anyText, ''),
  folderId: optional(text),
  createdAt: optional(wholeNumber),
  updatedAt: optional(wholeNumber),
})

function asMapObject(
  entry: LooseRecord,
  otherId: string,
  now: number,
): Omit<MapObject, 'syncMeta'> | undefined {
  const read = readLegacy(entry)
  if (!read) return undefined
  const { id = otherId, mode: kind, name, description, folderId, createdAt = now } = read
  // The closing point goes before the count below, so a triangle stored as four points counts as
  // three.
  const points = withoutReturn(read.points.map(point => convertCoordinates(point, 'wgs84')))
  if (points.length < fewestPoints[kind]) return undefined
  // The entry is spread after showAreaValue, so a value of its own wins over false.
  return {
    ...usualFields,
    id: `legacy_measure_${id}`,
    objectType: objectTypes[kind],
    ...storedShape(kind, points),
    title: name ?? kindNames[kind],
    description,
    folderId,
    style: { ...measureStyleOf(kind, { showAreaValue: false, ...entry }) },
    sourceType: 'legacy',
    createdAt,
    updatedAt: read.updatedAt ?? createdAt,
  }
}
