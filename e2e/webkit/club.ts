import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildApp } from '../../server/app'
import { builtApp } from '../world'

const sent = globalThis as { lastMessage?: string }

/** A server as a club has it: nobody plays a phone, and login codes go out for real. */
export async function startClub() {
  const logins = join(mkdtempSync(join(tmpdir(), 'logins-')), 'logins.mjs')
  writeFileSync(logins, 'export const sendSms = (phone, text) => void (globalThis.lastMessage = text)')
  const { app } = await buildApp({ sampleWorld: true, appFolder: builtApp, standIns: false, logins })
  const address = await app.listen({ port: 0, host: '127.0.0.1' })
  return { address, close: () => app.close(), lastCode: () => sent.lastMessage?.match(/\d{4,6}/)?.[0] }
}
