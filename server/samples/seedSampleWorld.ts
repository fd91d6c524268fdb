import type { Database } from '../database'
import type { Place, Places } from '../places/places'
import type { Stores } from '../stores'
import { samplePlaces } from '../world/places/samplePlaces'
import { anglers, supportStaff } from './anglers'
import { seedKeptObjects } from './keptObjects'
import { sampleReviews } from './reviews/sampleReviews'
import { sampleReports } from './sampleReports'
import { seedSupport } from './support/sampleSupport'

/** A new data folder begins with the sample world. Any other has it only if it began so: it may be a club's own. */
export function hasSampleWorld(database: Database): boolean {
  const began = 'began with samples'
  if (!database.has('SELECT 1 FROM table_versions')) database.tables(began, [''])
  return database.has('SELECT 1 FROM table_versions WHERE name = ?', began)
}

/**
 * Gives a server its sample world, as if people had made it: through the same stores, and once for each data
 * folder. What is seeded later gets a step of its own; only places follow their list by themselves.
 */
export function seedSampleWorld(database: Database, stores: Stores, now: number) {
  seedPlaces(stores.places)
  database.tables('sample world', [
    () => {
      seedPeople(stores, now)
      seedKeptObjects(stores.syncRecords, anglers[0]!.id, now)
      seedReviews(stores, now)
      seedTickets(stores, now)
    },
  ])
}

/** Without the sample world nobody plays its staff, and its admin's telephone number stands in the manual. */
export function endSampleRights(database: Database, { users, tickets }: Stores) {
  const end = () => {
    const staff = tickets.staff().filter(id => !users.proofOf(id))
    for (const id of staff) tickets.dismiss(id)
    const admins = anglers.filter(({ isAdmin }) => isAdmin).map(({ id }) => id)
    for (const id of [...staff, ...admins]) users.makeAdmin(id, false)
  }
  // Once, as the operator may have named somebody since.
  database.tables('end of sample rights', [end])
}

/** What has changed in their list since the last start takes its place, but for what people have decided. */
function seedPlaces(places: Places) {
  const asText = ({ id, kind, name, position, address, about }: Place) =>
    JSON.stringify([id, kind, name, position, address, about])
  const known = new Set(places.all().map(asText))
  for (const sample of samplePlaces) {
    const place = places.asDecided(sample)
    if (place && !known.has(asText(place))) places.add(place)
  }
}

function seedPeople({ users, reports }: Stores, now: number) {
  for (const { phone, ...angler } of anglers) {
    users.add({ ...angler, avatarUrl: `/files/angler-${angler.id}.jpg` }, 'phone', phone)
  }
  for (const report of sampleReports(now)) reports.add(report)
}

function seedReviews({ reviews }: Stores, now: number) {
  for (const { usefulTo, ...review } of sampleReviews(now)) {
    const id = reviews.add(review)
    for (const userId of usefulTo) reviews.findUseful(id, userId)
  }
}

function seedTickets(stores: Stores, now: number) {
  const staff = stores.users.add(supportStaff, 'phone')
  stores.tickets.employ(staff.id)
  seedSupport(stores, anglers[0]!.id, staff.id, now)
}
