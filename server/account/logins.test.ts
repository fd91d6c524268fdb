import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { buildApp } from '../app'
import { startTestServer } from '../server.testing'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))
const write = (name: string, text: string) => {
  writeFileSync(join(folder, name), text)
  return join(folder, name)
}

test("people sign in by the operator's own service, and by nothing that is played", async () => {
  const sent = write('sent.txt', '')
  // The module appends phone and text to a file, from which the test reads the code as a person
  // would from his phone.
  const logins = write(
    'logins.mjs',
    `import { appendFile } from 'node:fs/promises'
    export const sendSms = (phone, text) => appendFile(${JSON.stringify(sent)}, phone + text)`,
  )
  const { app, guest, close } = await startTestServer({ standIns: false, logins })
  const { lotNumber, gap } = (await app.inject('/stand-in/captcha')).json()
  const payload = { lotNumber, position: gap }
  const { passToken } = (await app.inject({ method: 'POST', url: '/stand-in/captcha', payload })).json()
  const phone = '13900000001'
  expect((await guest.post('/v1/users/sendCodeGeeTest', { phone, passToken })).code).toBe(100)
  const code = /^13900000001.*验证码是(\d{4})/.exec(readFileSync(sent, 'utf8'))![1]
  expect((await guest.post('/v1/users/login', { phone, code })).data.phone).toBe('139****0001')
  const carrier = await app.inject({ method: 'POST', url: '/stand-in/carrier', payload: { phone } })
  expect(carrier.statusCode).toBe(404)
  await close()

  // These give back whatever JSON the caller sends as token or code, so the test chooses what the
  // service says.
  const mjs = write(
    'all.mjs',
    `export const phoneOfCarrierToken = token => JSON.parse(token ?? 'null')
    export const wechatUserOfCode = code => JSON.parse(code)`,
  )
  const other = await startTestServer({ standIns: false, logins: mjs })
  const byCarrier = (told: string | null) =>
    other.guest.post('/v1/users/oneLoginUni', { accessToken: JSON.stringify(told) })
  const ids = await Promise.all(
    ['13900000001', '+86 139-0000-0001'].map(async told => (await byCarrier(told)).data.id),
  )
  expect(ids[1]).toBe(ids[0])
  // The last has ten digits instead of eleven, and the one before it starts with 0.
  for (const told of ['', null, '0592-5550000', '1390000000'])
    expect((await byCarrier(told)).msg).toBe('一键登录凭证已失效，请重试')
  const byWechat = await other.guest.post('/wx-users-mini/wx0/open/login', { code: '""' })
  expect(byWechat.msg).toBe('微信授权已失效，请重试')
  await other.close()

  // The first loads but exports a name in the wrong case; the second does not even parse. Naming
  // the files by text length, 31 and 9, keeps them apart, as Node loads a module only once per
  // address.
  for (const text of ['export const sendSMS = () => {}', 'no script'])
    await expect(buildApp({ standIns: false, logins: write(`${text.length}.mjs`, text) })).rejects.toThrow(
      /^The logins in|connects no login/,
    )
})
