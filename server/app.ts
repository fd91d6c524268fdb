import compress from '@fastify/compress'
import cors from '@fastify/cors'
import formBody from '@fastify/formbody'
import multipart from '@fastify/multipart'
import Fastify from 'fastify'
import { minuteMs } from '../src/base/chinaTime'
import { accountRoutes } from './account/accountRoutes'
import { connectLogins } from './account/logins'
import { noOutsideServices, playOutsideServices } from './account/standIns'
import { refuse } from './answers'
import { answerFailure, createApi, type ServerParts } from './api'
import { anglerRoutes } from './catches/anglerRoutes'
import { CatchWeather } from './catches/CatchWeather'
import { catchRoutes } from './catches/catchRoutes'
import { commentRoutes } from './catches/commentRoutes'
import { ownCatchRoutes } from './catches/ownCatchRoutes'
import { publishRoutes } from './catches/publishRoutes'
import { quickCatchRoutes } from './catches/quickCatchRoutes'
import { articleRoutes } from './community/articleRoutes'
import { messageRoutes } from './community/messageRoutes'
import { pushRoutes } from './community/pushRoutes'
import { ticketRoutes } from './community/ticketRoutes'
import { userReportRoutes } from './community/userReportRoutes'
import { Database } from './database'
import { Door, usualBytes } from './door/Door'
import { DrawingOffice } from './drawing/DrawingOffice'
import { collectionRoutes } from './fish/collectionRoutes'
import { fishRoutes } from './fish/fishRoutes'
import { identifyRoutes } from './fish/identifyRoutes'
import { fishingIndexRoutes } from './fishing/fishingIndexRoutes'
import { reportRoutes } from './fishing/reportRoutes'
import { freeBytesOf } from './freeBytes'
import { baseMapRoutes } from './map/baseMapRoutes'
import { locationRoutes } from './map/locationRoutes'
import { readMapsFile } from './map/mapsFile'
import { regionRoutes } from './map/regionRoutes'
import { searchRoutes } from './map/searchRoutes'
import { phonePhotoRoutes } from './pictures/phonePhotoRoutes'
import { pictureRoutes } from './pictures/pictureRoutes'
import { largestPicture } from './pictures/pictures'
import { enteredBans } from './places/enteredBans'
import { followRoutes } from './places/followRoutes'
import { placeRoutes } from './places/placeRoutes'
import { spotRoutes } from './places/spotRoutes'
import { nameServer } from './restoredServer'
import { reviewRoutes } from './reviews/reviewRoutes'
import { keepFishing } from './samples/catches/fishing'
import { endSampleRights, hasSampleWorld, seedSampleWorld } from './samples/seedSampleWorld'
import { keepJsonText, Signing } from './signing'
import { serveFiles } from './staticFiles'
import { stationRoutes } from './stations/stationRoutes'
import { openStores } from './stores'
import { syncRoutes } from './sync/syncRoutes'
import { keepTakenBack } from './takenBack'
import { tideRoutes } from './tides/tideRoutes'
import { tileRoutes } from './tiles/tileRoutes'
import { waterRoutes } from './waters/waterRoutes'
import { cloudMapRoutes } from './weather/cloudMapRoutes'
import { Nature } from './weather/nature'
import { openMeteo, type WeatherService } from './weather/openMeteo'
import { weatherRoutes } from './weather/weatherRoutes'
import { alsoClosed } from './world/geography/banZones'
import { sampleNature } from './world/sampleNature'

export interface ServerOptions {
  /** Where the database and the uploaded pictures lie; without it everything stays in memory. */
  dataFolder?: string
  /** The built app, or nothing when somebody else serves it. */
  appFolder?: string
  now?: () => number
  /** Whether captcha, carrier, WeChat, SMS and a phone's photos are played; else nobody can sign in. */
  standIns?: boolean
  /** The file that connects real services, where none are played. */
  logins?: string
  /** Whether a new data folder gets sample people, places and what they left, which live on there; else it stays empty. */
  sampleWorld?: boolean
  /** Who tells of the weather; else it is made up. */
  weather?: WeatherService
}

/** One line for each feature's routes file. */
const features: ((parts: ServerParts) => void)[] = [
  accountRoutes,
  pictureRoutes,
  tideRoutes,
  tileRoutes,
  baseMapRoutes,
  regionRoutes,
  searchRoutes,
  locationRoutes,
  placeRoutes,
  followRoutes,
  spotRoutes,
  reviewRoutes,
  stationRoutes,
  waterRoutes,
  weatherRoutes,
  cloudMapRoutes,
  fishRoutes,
  identifyRoutes,
  collectionRoutes,
  fishingIndexRoutes,
  reportRoutes,
  syncRoutes,
  catchRoutes,
  ownCatchRoutes,
  publishRoutes,
  articleRoutes,
  userReportRoutes,
  ticketRoutes,
  messageRoutes,
  pushRoutes,
  commentRoutes,
  quickCatchRoutes,
  anglerRoutes,
]

/** The whole server, not yet listening: a test starts one of its own with `inject` or `listen({ port: 0 })`. */
export async function buildApp({
  dataFolder,
  appFolder,
  now = Date.now,
  standIns = true,
  logins,
  sampleWorld = false,
  weather,
}: ServerOptions = {}) {
  // First, as nobody waits for a server that can't start.
  const realMaps = dataFolder ? readMapsFile(dataFolder) : undefined
  const connect = logins ? await connectLogins(logins) : () => noOutsideServices
  const app = Fastify({
    bodyLimit: usualBytes,
    // A photo on a slow line takes its time, but not for ever.
    requestTimeout: 15 * minuteMs,
    trustProxy: 'loopback',
    routerOptions: { maxParamLength: 500 },
    // Else closing would wait up to a minute for phones that are still getting map tiles.
    forceCloseConnections: true,
  })
  keepJsonText(app)
  // The packaged app has an origin of its own. Logins travel in a header, never in a cookie.
  await app.register(cors, { exposedHeaders: ['Date'], methods: ['GET', 'HEAD', 'POST', 'PUT'] })
  // Built files come compressed from the build; this is for what is made for each answer.
  await app.register(compress, { globalDecompression: false })
  await app.register(formBody)
  await app.register(multipart, {
    limits: { fileSize: largestPicture, files: 1, fields: 10, fieldSize: 4096 },
  })
  app.setErrorHandler(answerFailure)

  const database = new Database(dataFolder)
  app.addHook('onClose', async () => database.close())
  const hasSamples = sampleWorld && hasSampleWorld(database)
  const office = new DrawingOffice()
  const stores = openStores(database, office, now)
  nameServer(database, now())
  if (!standIns) stores.users.endSessionsOfStandIns()
  if (hasSamples) {
    seedSampleWorld(database, stores, now())
    keepFishing(app, database, stores, now)
  } else if (hasSampleWorld(database)) endSampleRights(database, stores)
  app.addHook('onClose', async () => {
    stores.pictures.close()
    office.close()
  })
  const signing = new Signing(database, now)
  const door = new Door(now, () => freeBytesOf(dataFolder) > 1e9)
  const nature = new Nature(weather ? openMeteo(weather, now) : sampleNature(now), stores.places, now)
  alsoClosed(() => enteredBans(stores.places, now()))
  app.addHook('onClose', async () => alsoClosed(() => []))
  const parts: ServerParts = {
    ...stores,
    app,
    database,
    door,
    office,
    now,
    realMaps,
    albumPainter: standIns ? office : undefined,
    api: createApi({ app, door, now, users: stores.users }, signing),
    nature,
    catchWeather: new CatchWeather(database, nature),
    outside: (standIns ? playOutsideServices : connect)(app, door, now),
  }
  signing.routes(parts.api)
  for (const feature of features) feature(parts)
  keepTakenBack(database, stores, dataFolder)
  if (database.isPutBack) database.isPutBack = false
  if (standIns) phonePhotoRoutes(parts)
  app.all('/api/*', () => refuse('请求资源不存在'))

  await serveFiles(app, appFolder)
  return parts
}
