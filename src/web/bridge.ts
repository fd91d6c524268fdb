import type { Gcj02 } from '../base/coordinates'
import { anyRecord, jsonText, type LooseRecord, text } from '../base/readers'

/** What pages may ask for. */
export interface PageKnowledge {
  systemInfo(): LooseRecord
  location(): Promise<PageLocation | undefined>
  /** The text under a key of the preferences. */
  stored(key: string): string | undefined
  /** Empty for a guest. */
  token(): string
}

interface PageLocation {
  gcj02: Gcj02
  /** Metres. */
  accuracy?: number
  /** Metres a second. */
  speed?: number
  /** Metres. */
  altitude?: number
}

interface Sender {
  /** One of the maker's own pages; others learn nothing about the user. */
  own: boolean
  /** Calls a function of the page's window with this argument, if the page has it. */
  call(name: string, argument: string): void
  close(): void
}

/** Serves a message of a page: a command word, or an object that may ask for several things at once. */
export async function serveMessage(message: string, sender: Sender, knowledge: PageKnowledge) {
  const request = jsonText(anyRecord)(message)
  const command = text(request?.action) ?? message.trim()
  if (command === 'goBack' || command === 'close') return sender.close()
  const asked = command === 'uniPostMessage' ? anyRecord(request?.data) : request
  if (!asked) return
  if (asked.goBack === 1 || asked.goBack === true || asked.close === true) return sender.close()
  for (const { name, personal, answer } of answers) {
    if (personal && !sender.own) continue
    const argument = await answer(asked, knowledge)
    if (argument !== undefined) sender.call(name, argument)
  }
}

interface Answer {
  name: string
  /** About the user, not only about the phone. */
  personal?: true
  /** Nothing when the request does not ask for it, or when it is not known. */
  answer(asked: LooseRecord, knowledge: PageKnowledge): string | undefined | Promise<string | undefined>
}

/** In the order in which a page gets them. Their misspelt names are what the pages listen for. */
const answers: Answer[] = [
  {
    name: 'reciveSystemInfo',
    answer: (asked, { systemInfo }) =>
      asked.getSystemInfo === true ? JSON.stringify(systemInfo()) : undefined,
  },
  { name: 'reciveAPP', answer: asked => (asked.getFatherApp === true ? 'brannock' : undefined) },
  { name: 'reciveLnglat', personal: true, answer: locationAnswer },
  { name: 'reciveStorage', personal: true, answer: storageAnswer },
  {
    name: 'reciveToken',
    personal: true,
    answer: (asked, { token }) => (asked.refreshToken === true ? token() : undefined),
  },
]

async function locationAnswer({ getLocation: asked }: LooseRecord, knowledge: PageKnowledge) {
  if (asked === undefined || asked === null) return undefined
  const fix = await knowledge.location()
  if (!fix) return undefined
  return JSON.stringify({
    latitude: fix.gcj02.lat,
    longitude: fix.gcj02.lng,
    accuracy: fix.accuracy ?? 50,
    speed: fix.speed ?? null,
    altitude: fix.altitude ?? null,
    type: fix.gcj02.system,
    // Tells the page which of its questions this answers.
    mapKey: String(asked).trim() || 'location',
  })
}

function storageAnswer({ getStorageKey: asked }: LooseRecord, { stored, token }: PageKnowledge) {
  const key = typeof asked === 'string' ? asked.trim() : ''
  if (!key) return undefined
  const data = key === 'token' ? token() || null : decoded(stored(key))
  return JSON.stringify({ key, data })
}

function decoded(kept: string | undefined): unknown {
  if (kept === undefined) return null
  try {
    return JSON.parse(kept)
  } catch {
    return kept
  }
}
