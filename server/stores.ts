/*
 * Builds a store for each feature over one shared database and returns them as one object. Some
 * stores work through others, so users, places and messages are made first and handed on. Stores
 * that need the time get a function and not a moment, so the clock can move on after they are
 * opened.
 */
import { Users } from './account/users'
import { Anglers } from './catches/anglers'
import { Catches } from './catches/catches'
import { Comments } from './catches/comments'
import { QuickCatches } from './catches/quickCatches'
import { Messages } from './community/messages'
import { Tickets } from './community/tickets'
import type { Database } from './database'
import type { DrawingOffice } from './drawing/DrawingOffice'
import { Reports } from './fishing/reports'
import { Pictures } from './pictures/pictures'
import { Follows } from './places/follows'
import { Places } from './places/places'
import { Reviews } from './reviews/reviews'
import { SyncRecords } from './sync/syncRecords'

/** What the server remembers, with a store for each feature. */
export function openStores(database: Database, office: DrawingOffice, now: () => number) {
  const users = new Users(database, now)
  const places = new Places(database)
  // Tickets gets this very store, the same one that callers find under messages.
  const messages = new Messages(database, now)
  return {
    users,
    pictures: new Pictures(database, users, office, now),
    places,
    anglers: new Anglers(database, users, now),
    catches: new Catches(database, users, places, now),
    comments: new Comments(database, users, now),
    quickCatches: new QuickCatches(database, now),
    follows: new Follows(database),
    reviews: new Reviews(database, now),
    reports: new Reports(database),
    messages,
    tickets: new Tickets(database, users, messages, now),
    syncRecords: new SyncRecords(database, now),
  }
}

/**
 * Taken from the returned object, so a store added there is in the type as well.
 */
export type Stores = ReturnType<typeof openStores>
