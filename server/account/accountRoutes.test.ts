import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import { Caller, startTestServer } from '../server.testing'

let clock = Date.parse('2026-06-01T08:00:00+08:00')
let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer({ now: () => clock })
})
afterAll(() => server.close())

const standIn = async (service: string, payload: object) =>
  (await server.app.inject({ method: 'POST', url: `/stand-in/${service}`, payload })).json()

async function solveCaptcha(): Promise<string> {
  const { lotNumber, gap } = (await server.app.inject('/stand-in/captcha')).json()
  return (await standIn('captcha', { lotNumber, position: gap + 2 })).passToken
}

async function requestCode(phone: string) {
  return server.guest.post('/v1/users/sendCodeGeeTest', { phone, passToken: await solveCaptcha() })
}

async function receivedCode(phone: string): Promise<string> {
  const { messages } = await standIn('sms', { phone })
  return /\d{4}/.exec(messages.at(-1))?.[0] ?? ''
}

const login = (phone: string, code: string) => server.guest.post('/v1/users/login', { phone, code })
const wrong = (code: string) => (code === '0000' ? '1111' : '0000')

test('a code needs a solved captcha and comes once a minute', async () => {
  const phone = '13900000001'
  const pass = await solveCaptcha()
  expect((await server.guest.post('/v1/users/sendCodeGeeTest', { phone })).msg).toBe('请先完成滑块验证')
  expect((await server.guest.post('/v1/users/sendCodeGeeTest', { phone, passToken: pass })).code).toBe(100)
  const again = await server.guest.post('/v1/users/sendCodeGeeTest', {
    phone: '13900000009',
    passToken: pass,
  })
  expect(again.msg).toBe('请先完成滑块验证')
  expect((await requestCode(phone)).msg).toBe('验证码发送过于频繁，请稍后再试')
  clock += 60_000
  expect((await requestCode(phone)).code).toBe(100)
})

test('a code signs in once, but for a lost answer; a wrong, used or old one and a sixth try do not', async () => {
  const phone = '13900000002'
  await requestCode(phone)
  const code = await receivedCode(phone)
  expect((await login(phone, wrong(code))).msg).toBe('验证码错误')
  expect((await login('13900000003', code)).code).toBe(500)
  const first = await login(phone, code)
  expect(first.data).toMatchObject({ isReg: true, nickName: expect.stringMatching(/^钓友\d{4}$/), admin: 0 })
  const again = await login(phone, code)
  expect(again.data).toMatchObject({ isReg: true, id: first.data.id })
  clock += 60_000
  expect((await login(phone, code)).msg).toBe('验证码已失效，请重新获取')

  await requestCode(phone)
  const guessed = await receivedCode(phone)
  for (let i = 0; i < 5; i++) await login(phone, wrong(guessed))
  expect((await login(phone, guessed)).msg).toBe('验证码已失效，请重新获取')

  clock += 60_000
  await requestCode(phone)
  const old = await receivedCode(phone)
  clock += 5 * 60_000
  expect((await login(phone, old)).msg).toBe('验证码已失效，请重新获取')
})

test('a code that comes after the next one was asked for is no wrong one', async () => {
  const phone = '13900000016'
  await requestCode(phone)
  const late = await receivedCode(phone)
  clock += 60_000
  await requestCode(phone)
  const code = await receivedCode(phone)
  for (let i = 0; i < 25; i++) expect((await login(phone, late)).msg).toContain('之前的验证码')
  expect((await login(phone, code)).code).toBe(100)
})

test('a clock that was ahead for a while holds no code back', async () => {
  const phone = '13900000015'
  clock += dayMs
  await requestCode(phone)
  clock -= dayMs
  expect((await requestCode(phone)).code).toBe(100)
  clock += dayMs
})

test('codes cannot be guessed, whatever phones and lines a stranger takes', async () => {
  const guess = async (phone: string, ip: string) => {
    clock += 60_000
    const asking = new Caller(server, '', `phone at ${ip}`.padEnd(32, 'x'), ip)
    await asking.post('/v1/users/sendCodeGeeTest', { phone, passToken: await solveCaptcha() })
    const code = wrong(await receivedCode(phone))
    return (await asking.post('/v1/users/login', { phone, code })).msg
  }
  const heard = new Set<string>()
  for (let i = 0; i < 20; i++) heard.add(await guess('13900000017', `10.1.${i}.1`))
  expect([...heard]).toEqual(['验证码错误'])
  expect(await guess('13900000017', '10.2.2.2')).toBe('验证码错误次数过多，请明天再试')

  for (let i = 0; i < 100; i++) heard.add(await guess(`139000010${String(i).padStart(2, '0')}`, '10.3.3.3'))
  expect([...heard]).toEqual(['验证码错误'])
  expect(await guess('13900000019', '10.3.3.3')).toBe('当前网络验证码错误次数过多，请换个网络再试')
  clock += dayMs
  expect(await guess('13900000017', '10.3.3.3')).toBe('验证码错误')
})

test('nobody makes another’s phone ring all day with codes', async () => {
  const ask = async () => {
    clock += 60_000
    return (await requestCode('13900000018')).msg
  }
  const heard: string[] = []
  while (heard.length < 30) heard.push(await ask())
  expect(heard.filter(msg => msg === '成功')).toHaveLength(20)
  clock += dayMs
  expect(await ask()).toBe('成功')
})

test('a stranger can neither use up the tries of a code nor use it', async () => {
  const phone = '13900000005'
  const stranger = new Caller(server, '', 'another-client-0123456789abcdef0')
  await requestCode(phone)
  const code = await receivedCode(phone)
  for (const guess of [...Array(6).fill(wrong(code)), code]) {
    expect((await stranger.post('/v1/users/login', { phone, code: guess })).code).toBe(500)
  }
  expect((await login(phone, code)).code).toBe(100)
})

test('one telephone is one account, however its number is written', async () => {
  const [phone, client] = ['13900000006', 'abcdefg another-client-012345678']
  const asking = new Caller(server, '', client)
  await asking.post('/v1/users/sendCodeGeeTest', { phone, passToken: await solveCaptcha() })
  const using = new Caller(server, '', client.replace('abcdefg ', ''))
  const told = { phone: `${phone} abcdefg`, code: await receivedCode(phone) }
  expect((await using.post('/v1/users/login', told)).msg).toBe('请输入正确的手机号')
})

test('carrier and WeChat vouch once, and lead back to the same account', async () => {
  const { token } = await standIn('carrier', { phone: '13800000002' })
  const oneTap = () => server.guest.post('/v1/users/oneLoginUni', { accessToken: token, cid: '' })
  expect((await oneTap()).data).toMatchObject({ id: 10002, nickName: '环岛路阿海', isReg: false })
  expect((await oneTap()).code).toBe(500)

  const wechat = async () => {
    const { code } = await standIn('wechat', { account: 'li' })
    return (await server.guest.post('/wx-users-mini/wx0/open/login', { code, cid: '' })).data
  }
  const [first, second] = [await wechat(), await wechat()]
  expect([first.isReg, second.isReg, second.id]).toEqual([true, false, first.id])
})

test('a changed profile shows, to its owner only by a token that holds', async () => {
  const li = server.angler(10003)
  const change = { nickName: '新名字', province: '福建省', city: '厦门市' }
  expect((await li.post('/v1/users/modifyInfo', change)).code).toBe(100)
  expect(
    (await li.post('/v1/users/modifyInfo', { ...change, avatarUrl: 'https://evil.example/x.svg' })).code,
  ).toBe(500)
  const { data } = await li.get('/v2/users/center')
  expect(data).toEqual({
    id: 10003,
    nickName: '新名字',
    province: '福建省',
    city: '厦门市',
    admin: 0,
    avatarUrl: '/files/angler-10003.jpg',
    phone: '138****0003',
    isBehindCloud: false,
  })
  expect((await new Caller(server, 'made-up').get('/v2/users/center')).code).toBe(403)
  expect((await server.guest.get('/v2/users/center')).code).toBe(401)
})

test('of each field of a profile the later change holds, however late the other comes', async () => {
  const [phone, tablet] = [server.angler(10005), server.angler(10005)]
  const save = (from: Caller, edits: object, nickName: string, province = '福建省') =>
    from.post('/v1/users/modifyInfo', { nickName, province, city: province, edits: JSON.stringify(edits) })
  await save(tablet, { nickName: clock - 1000 }, '周三的名字')
  await save(phone, { nickName: clock - 2000, province: clock - 2000 }, '周二的名字', '浙江省')
  expect((await phone.get('/v2/users/center')).data).toMatchObject({
    nickName: '周三的名字',
    province: '浙江省',
  })
})

test('nobody gets a name that looks like that of another, as long as it is used', async () => {
  const rename = async (id: number, nickName: string) =>
    (await server.angler(id).post('/v1/users/modifyInfo', { nickName })).msg
  const taken = '这个昵称已经有人用了，请换一个'
  await rename(10006, 'Reef 守礁人')
  for (const name of ['Reef 守礁人', 'ＲＥＥＦ守礁人', 'r eef\u3164守\u200D礁\u202E人'])
    expect(await rename(10007, name)).toBe(taken)
  for (const name of ['白城礁石', '坂头水库', '老船长渔具店'])
    expect(await rename(10007, name)).toBe('这是地图上一个地点的名字，请换一个')
  expect(await rename(10006, 'reef守礁人')).toBe('成功')
  expect(await rename(10007, '大嶝守礁人')).toBe('成功')
  for (const name of [' ', '\u3164\u2800', '\u200D']) expect(await rename(10008, name)).toBe('请输入昵称')
  expect(await rename(10008, '阿\u202E明\u3164👨‍👩‍👧❤️')).toBe('成功')
  expect(server.users.find(10008)?.nickName).toBe('阿明👨‍👩‍👧❤️')
})

test('only the staff is called like the app or its support', async () => {
  const rename = async (nickName: string) =>
    (await server.angler(10009).post('/v1/users/modifyInfo', { nickName })).msg
  for (const name of ['Ostrelle官方客服', 'Ｏｓｔｒｅｌｌｅ 小潮', '官·方', '客☆服 小海'])
    expect(await rename(name)).toBe('这个昵称像是官方或客服，请换一个')
  server.tickets.employ(10009)
  expect(await rename('客服小潮')).toBe('成功')
})

test('newcomers get a name that is free', () => {
  const { database, users } = server
  for (let number = 1000; number < 10_000; number++) users.add({ nickName: `钓友${number}` }, 'phone')
  const { user } = users.arrive('phone', '13900000088')
  expect(user.nickName).toMatch(/^钓友\d{5}$/)
  database.run("DELETE FROM users WHERE nick_name LIKE '钓友____'")
})

test('without the stand-ins, the logins that they gave are void, and no others', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
  const open = await startTestServer({ dataFolder })
  const payload = { phone: '13800000001' }
  const { token } = (await open.app.inject({ method: 'POST', url: '/stand-in/carrier', payload })).json()
  const admin = (await open.guest.post('/v1/users/oneLoginUni', { accessToken: token })).data
  const known = open.users.startSession(10002)
  await open.close()

  const closed = await startTestServer({ dataFolder, standIns: false })
  const codes = [admin.token, known].map(each => new Caller(closed, each).get('/v2/users/center'))
  expect((await Promise.all(codes)).map(({ code }) => code)).toEqual([403, 100])
  await closed.close()
  rmSync(dataFolder, { recursive: true })
})

test('a login ends when its user leaves, and by itself after half a year without use', async () => {
  const [phone, tablet] = [server.angler(10002), server.angler(10002)]
  const codes = async () =>
    (await Promise.all([phone, tablet].map(each => each.get('/v2/users/center')))).map(({ code }) => code)
  await server.guest.post('/v1/users/logout', { token: phone.token })
  expect(await codes()).toEqual([403, 100])
  for (let month = 0; month < 12; month++) {
    clock += 30 * dayMs
    expect(await codes()).toEqual([403, 100])
  }
  clock += 181 * dayMs
  expect(await codes()).toEqual([403, 403])
})

test('a removed account leaves nothing behind and ends all its logins', async () => {
  const [phone, tablet] = [server.angler(10004), server.angler(10004)]
  expect((await phone.get('/v1/users/destroyAccount')).code).toBe(100)
  expect((await tablet.get('/v2/users/center')).code).toBe(403)
})
