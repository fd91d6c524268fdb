/*
 * Files one user's folders, markers, measurements and recorded tracks by way of the sync records.
 * Everything but the track points passes through keep, which wraps it in an operation with a fixed
 * "seed_" id. Times are counted back from the given now, so what is filed looks months or days
 * old. Folders go in before the markers that name them, and a track's points before its session.
 */
import { dayMs, dayOf, hourMs, midnightOf } from '../../src/base/chinaTime'
import type { LooseRecord } from '../../src/base/readers'
import type { SyncKind } from '../../src/shared/syncKinds'
import type { SyncRecords } from '../sync/syncRecords'
import { roads } from '../world/geography/landmarks'
import { samplePlaces } from '../world/places/samplePlaces'
import { recordedTrack } from './recordedTracks'

/**
 * A parent stands above its children, so it is filed before they refer to it. The ids are repeated
 * in the markers below and have to change together.
 */
const folders: [id: string, name: string, parent?: string][] = [
  ['folder_island', '厦门岛'],
  ['folder_island_south', '南岸礁石', 'folder_island'],
  ['folder_island_east', '东岸沙滩', 'folder_island'],
  ['folder_trips', '出岛钓行'],
]

/**
 * What differs from one marker to the next; position and pictures are taken from the sample place
 * that spot names. The name has to match exactly, or the lookup in seedKeptObjects finds nothing
 * and the seeding throws.
 */
interface Marker {
  /** One of the places that everybody sees, by its name. */
  spot: string
  title: string
  folder: string
  /** What its pin shows, by the markers' categories. */
  icon: string
  description?: string
  /** How many pictures of the place it has. */
  photos?: number
}

/**
 * The order counts: a marker's index gives its id and its age. The first becomes marker_kept_1 at
 * 180 days, the twelfth marker_kept_12 at 180 - 12 × 11 = 48 days. From the seventeenth on, the
 * age would be negative and the time in the future.
 */
const markers: Marker[] = [
  {
    spot: '白城礁石',
    title: '白城老钓位',
    folder: 'folder_island_south',
    icon: 'fishing_sea',
    description: '退潮后第二块大礁石，黑鲷多，注意青苔。',
    photos: 2,
  },
  {
    spot: '胡里山炮台礁石',
    title: '炮台下黑鲷',
    folder: 'folder_island_south',
    icon: 'fishing_spot',
    photos: 1,
  },
  { spot: '曾厝垵海堤', title: '夜钓海堤', folder: 'folder_island_south', icon: 'fishing_bank' },
  { spot: '太阳湾', title: '涨潮浪大', folder: 'folder_island_south', icon: 'danger' },
  {
    spot: '五通灯塔公园',
    title: '赶海挖蛤',
    folder: 'folder_island_east',
    icon: 'fishing_other',
    description: '大潮低潮前一小时到。',
    photos: 1,
  },
  { spot: '香山游艇码头', title: '停车方便', folder: 'folder_island_east', icon: 'tag2' },
  { spot: '观音山北堤', title: '沙钻', folder: 'folder_island_east', icon: 'fishing_sea' },
  { spot: '五缘湾桥下', title: '桥墩鲈鱼', folder: 'folder_island', icon: 'fishing_spot', photos: 1 },
  { spot: '高崎渔港外堤', title: '买活虾', folder: 'folder_island', icon: 'tag1' },
  { spot: '大嶝阳塘堤', title: '大嶝堤口', folder: 'folder_trips', icon: 'fishing_bank' },
  { spot: '镇海角断崖', title: '镇海角矶钓', folder: 'folder_trips', icon: 'cliff', photos: 1 },
  { spot: '浯屿南礁', title: '浯屿船钓', folder: 'folder_trips', icon: 'fishing_boat' },
]

/** A part of a real road along the shore. */
const road = (name: string, from = 0, to?: number) =>
  roads.find(road => road.name === name)!.line.slice(from, to)

/**
 * Longitude first, and the last point repeats the first, because a GeoJSON ring has to be closed.
 */
const beach = [
  [118.1682, 24.4482],
  [118.1712, 24.4512],
  [118.1722, 24.4502],
  [118.1693, 24.4472],
  [118.1682, 24.4482],
]

/**
 * Hours are fractions of a day's clock: 5.5 is 05:30 and 16.25 is 16:15. Speeds are metres a
 * second.
 */
const tracks = [
  { title: '环岛路早钓', line: road('环岛路', 0, 24), speed: 1.3, daysAgo: 9, hour: 5.5 },
  { title: '骑行去五缘湾', line: road('环岛东路'), speed: 4.2, daysAgo: 3, hour: 16.25 },
]

/** What this person has filed on the map, as if it had come from his phone. */
export function seedKeptObjects(records: SyncRecords, userId: number, now: number) {
  const ago = (days: number) => now - days * dayMs
  // One time serves as creation, update and moment of applying. The fields are spread last, so one
  // called id, createdAt or updatedAt would replace the value set here.
  const keep = (entityType: SyncKind, localId: string, time: number, fields: LooseRecord) => {
    const payload = { id: localId, createdAt: time, updatedAt: time, ...fields }
    records.apply(userId, { opId: `seed_${localId}`, entityType, localId, payload, deletedAt: 0 }, time)
  }
  // A folder without a parent gets null rather than undefined. The sort orders run from 3 to 6.
  folders.forEach(([id, name, parentFolderId = null], index) => {
    keep('map_folder', id, ago(200), { name, parentFolderId, sortOrder: 3 + index })
  })
  markers.forEach(({ spot, title, folder, icon, description = '', photos = 0 }, index) => {
    const { position, about } = samplePlaces.find(({ name }) => name === spot)!
    // Without a photos count the slice takes none, and a place without a picList gives an empty
    // list as well.
    keep('map_object', `marker_kept_${index + 1}`, ago(180 - 12 * index), {
      objectType: 'marker',
      title,
      description,
      folderId: folder,
      geometry: { type: 'Point', coordinates: [position.lng, position.lat] },
      style: { icon },
      attachments: about.picList?.slice(0, photos) ?? [],
    })
  })
  keep('map_object', 'measure_kept_1', ago(40), {
    objectType: 'measure_distance',
    title: '白城到曾厝垵',
    folderId: 'folder_default_measure',
    geometry: { type: 'LineString', coordinates: road('环岛路', 0, 20) },
  })
  // A polygon is a list of rings, hence the extra brackets around the single outer one.
  keep('map_object', 'measure_kept_2', ago(30), {
    objectType: 'measure_area',
    title: '椰风寨退潮滩',
    folderId: 'folder_default_measure',
    geometry: { type: 'Polygon', coordinates: [beach] },
  })
  for (const { title, line, speed, daysAgo, hour } of tracks) {
    // Counted from the midnight of that day, not from now, so the start and the session id made of
    // it stay the same whatever the hour of seeding.
    const startAt = midnightOf(dayOf(ago(daysAgo))) + hour * hourMs
    const sessionId = `track_${startAt}`
    const { figures, points } = recordedTrack({ sessionId, line, speed, startAt })
    records.applyPoints(userId, {
      opId: `seed_points_${sessionId}`,
      sessionId,
      points: points.map(point => ({ seq: point.seq, point })),
    })
    // Filed at the moment the track ended, as that is when a phone would have finished the record.
    keep('track_session', sessionId, figures.endAt, { title, folderId: 'folder_default_track', ...figures })
  }
}
