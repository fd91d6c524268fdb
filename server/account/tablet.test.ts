import 'fake-indexeddb/auto'
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeAll, test, vi } from 'vitest'
import { randomHistories } from '../histories.testing'
import { startTestServer } from '../server.testing'
import { connectTo } from '../sync/SimulatedPhone.testing'
import { TabletHistory } from './TabletHistory.testing'

vi.mock('../../src/net/usageLog', () => ({ reportRetentionEvent: () => {} }))
vi.mock('../../src/platform/log', () => ({ logDebug() {}, logInfo() {}, logWarning() {}, logError() {} }))
vi.mock('../../src/net/sendFiles', () => ({
  async sendFiles(url: string, { body }: { body: FormData }) {
    const answer = await fetch(url, { method: 'POST', body })
    return { status: answer.status, body: await answer.json() }
  },
}))
vi.mock('../../src/tracks/recording/recordingPermissions', () => ({
  prepareRecording: async () => [],
  stabilityHint: async () => undefined,
  hasLostLocation: async () => false,
}))
vi.mock('../../src/platform/backgroundLocation', () => ({
  measuresInBackground: false,
  keepScreenOn: () => () => {},
  followInBackground: () => async () => {},
}))
const asked = vi.hoisted(() => ({ questions: [] as string[] }))
vi.mock('../../src/common/popups/dialogs', () => ({
  askQuestion: async () => true,
  showInfo: async () => {},
  askYesOrNo: async ({ content }: { content: string }) => {
    asked.questions.push(content)
    return true
  },
}))

// A server that is put back numbers its next accounts by the time, so that none gets the number of another.
let time = Date.now()
vi.spyOn(Date, 'now').mockImplementation(() => ++time)

const server = await startTestServer({ sampleWorld: false })
afterAll(() => server.close())
beforeAll(() => {
  connectTo(server)
  vi.stubGlobal('navigator', {})
  vi.stubGlobal('document', { hidden: false, addEventListener() {}, removeEventListener() {} })
})

const photo = new Uint8Array(createCanvas(2, 2).toBuffer('image/jpeg')).buffer
/** All on one tablet, so not more than a hundred: of so many accounts a phone may ask whether they are gone. */
const { timeout, play } = randomHistories(12)

test('whoever shares a tablet finds all that is his, and nothing else', { timeout }, () =>
  play(seed => new TabletHistory(seed, { server, photo, questions: asked.questions })),
)
