/*
 * Drives the models behind the login, profile and removal pages against a server started once for
 * the whole file, with IndexedDB in memory. Dialogs are replaced by `user`, which notes what was
 * asked or told and gives the answer a test has set. Before each test the phone is new and the
 * page stack is back at /main, while the test's own accounts and numbers keep it apart from what
 * others did on the server.
 */
import 'fake-indexeddb/auto'
import { IDBObjectStore } from 'fake-indexeddb'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { LoginModel } from '../../src/account/login/LoginModel'
import { offerTo } from '../../src/account/orphans/offerOrphans'
import { ProfileEditModel } from '../../src/account/profile/ProfileEditModel'
import { AccountRemovalModel } from '../../src/account/removal/AccountRemovalModel'
import { forgetGoneAccounts } from '../../src/account/removal/forgetAccount'
import { PageLife } from '../../src/common/PageLife'
import { popups } from '../../src/common/popups/toast'
import { page } from '../../src/navigation/page'
import { requireSignIn } from '../../src/navigation/requireSignIn'
import { pageStack } from '../../src/navigation/stack'
import { placedAt, usualFields } from '../../src/objects/mapObject'
import { mapObjects } from '../../src/objects/mapObjectStore'
import { moveGuestRecords } from '../../src/objects/moveGuestRecords'
import { LargeStore } from '../../src/store/database'
import { noteLogins } from '../../src/store/formerLogins'
import { beGuest, goneAccounts, handRecordsTo } from '../../src/store/recordOwner'
import { session } from '../../src/store/session'
import { startAppOnServer } from '../appOnServer.testing'

/**
 * Vitest moves vi.mock above the imports, so what the mock uses has to be hoisted as well. `says`
 * left undefined is neither yes nor no: the question stays open.
 */
const user = vi.hoisted(() => ({
  asked: [] as unknown[],
  says: undefined as boolean | undefined,
  told: '',
}))
vi.mock('../../src/common/popups/dialogs', () => ({
  askToDiscard: async () => true,
  showInfo: async (_: string, content: string) => {
    user.told = content
  },
  askYesOrNo: async ({ content }: { content: string }) => {
    user.asked.push(content)
    return user.says
  },
}))

const server = await startAppOnServer()
afterAll(() => server.close())

const anyPage = page(async () => () => null)
// Paths lead to an empty page and none is turned away, so only the stack's own behaviour counts.
pageStack.setRoutes({
  resolve: path => ({ name: path, handle: anyPage as never, props: {} }),
  guard: path => path,
})

/**
 * Without an implementation of its own the spy passes calls on, so requests still get their
 * answers.
 */
const calls = vi.spyOn(globalThis, 'fetch')
/**
 * The pattern minds capitals: "login" alone would miss oneLogin.
 */
const logins = () =>
  calls.mock.calls.filter(([url]) => /login|oneLogin|stand-in\/(wechat|carrier)/.test(String(url)))

/**
 * Asks for the puzzle's gap and sends it back as the position. The pass token earned by this goes
 * on together with the lot number it was given for.
 */
async function solveCaptcha() {
  const { lotNumber, gap } = (await server.app.inject('/stand-in/captcha')).json()
  const payload = { lotNumber, position: gap }
  const solved = await server.app.inject({ method: 'POST', url: '/stand-in/captcha', payload })
  const pass_token = solved.json().passToken
  return { captcha_id: '', captcha_output: '', gen_time: '', pass_token, lot_number: lotNumber }
}

/** The login page as it lies on the page stack. */
function openLogin(questions = {}) {
  const life = pageStack.top?.life ?? new PageLife()
  return new LoginModel(life, { solveCaptcha, askConsent: async () => true, ...questions })
}

beforeEach(async () => {
  await server.newPhone({ simulated_phone: '{"number":"13800000005","wechat":"li"}' })
  pageStack.replaceAll('/main')
  popups.notify()
  calls.mockClear()
})

test('the gate lets the user through once signed in, and nowhere when they back out', async () => {
  // Not awaited yet: it settles only when the user has signed in or gone back, which the test does
  // next.
  const refused = requireSignIn()
  expect([pageStack.path, popups.toast?.text]).toEqual(['/login', '请先登录'])
  pageStack.back()
  await expect(refused).resolves.toBe(false)

  const allowed = requireSignIn()
  const login = openLogin()
  login.setPhone('13900000001')
  await login.sms.request()
  await vi.waitFor(() => expect(popups.notification?.body).toBeDefined())
  // The code is read from the notification, as a user would: the four digits after "码是".
  login.setCode(/码是(\d{4})/.exec(popups.notification?.body ?? '')?.[1] ?? '')
  await login.loginWithCode()
  await expect(allowed).resolves.toBe(true)
  expect(pageStack.path).toBe('/main')
  await expect(requireSignIn()).resolves.toBe(true)
  // A page on its way out may still be in the list, so those are left aside; the login page must
  // not remain under the main one.
  expect(pageStack.pages.filter(each => !each.leaving)).toHaveLength(1)
})

test('no way to sign in starts before the agreement, and the chosen one goes on after it', async () => {
  const askConsent = vi.fn(async () => false)
  const login = openLogin({ askConsent })
  login.setPhone('13900000002')
  login.setCode('1234')
  await vi.waitFor(() => expect(login.oneTap.offered).toBe(true))
  // Typing the code's last digit has asked for consent once already.
  for (const way of [login.loginWithCode, login.loginWithOneTap, login.loginWithWeChat]) await way()
  // Four questions: one from typing the code, and one from each of the three ways. No login
  // request may have gone out.
  expect([askConsent.mock.calls.length, logins().length]).toEqual([4, 0])

  askConsent.mockResolvedValue(true)
  // Awaited only after the answer, since it waits for that itself. The number offered is that of
  // the simulated phone, 13800000005, with its middle digits hidden.
  const oneTap = login.loginWithOneTap()
  await vi.waitFor(() => expect(login.oneTap.question?.offer.maskedNumber).toBe('138****0005'))
  login.oneTap.question?.answer(true)
  await oneTap
  expect(session.user?.nickName).toBe('赶海的陈姐')
})

test('the code button takes one tap, is freed by a closed captcha, and makes only the same number wait', async () => {
  // Gets the resolver of the captcha's promise, so the test decides when the captcha is closed
  // without a solution.
  let close = () => {}
  const captcha = vi.fn(
    () =>
      new Promise<undefined>(done => {
        close = () => done(undefined)
      }),
  )
  const login = openLogin({ solveCaptcha: captcha })
  login.setPhone('13900000003')
  const closing = login.sms
  // Both taps come before anything can settle, so the second one has to find the button busy;
  // otherwise the captcha would open twice.
  const asked = [closing.request(), closing.request()]
  expect([captcha.mock.calls.length, closing.busy]).toEqual([1, true])
  close()
  await Promise.all(asked)
  expect([closing.busy, closing.buttonText]).toEqual([false, '获取验证码'])

  const mistyped = openLogin()
  const { sms } = mistyped
  await sms.request()
  expect([sms.busy, sms.buttonText]).toEqual([true, '60s'])
  // The wait belongs to the number that was asked for: another number frees the button, and its
  // own request starts a new 60 seconds.
  mistyped.setPhone('13900000004')
  expect([sms.busy, sms.buttonText]).toEqual([false, '获取验证码'])
  await sms.request()
  expect([sms.busy, sms.buttonText]).toEqual([true, '60s'])
})

async function openProfile() {
  const opened = new ProfileEditModel(new PageLife(), async () => new Blob(['me']))
  await vi.waitFor(() => expect(opened.form).toBeDefined())
  return opened
}

test('a profile keeps its place, and its avatar unless that was changed', async () => {
  await server.signIn(10006)
  const unsaved = await openProfile()
  await unsaved.changeAvatar()
  // The failed upload leaves no hint of a new avatar, and this model is never saved.
  expect([popups.toast?.text, unsaved.avatarHint]).toEqual(['上传失败，请重试', undefined])
  const model = await openProfile()
  model.setNickName('  ')
  await model.save()
  expect(popups.toast?.text).toBe('请输入昵称')
  model.setNickName('守礁人')
  await model.save()
  expect(popups.toast?.text).toBe('提交成功，审核后自动更新')
  // Only the name was changed; province, city and avatar have to come through the save as they
  // were.
  expect(server.users.find(10006)).toMatchObject({
    nickName: '守礁人',
    province: '福建省',
    city: '厦门市',
    avatarUrl: '/files/angler-10006.jpg',
  })
})

test('whoever removes an account reads what goes with it, in the cloud and on this phone', async () => {
  await server.signIn(10001)
  const markers = async () => {
    const model = new AccountRemovalModel(new PageLife(), async () => false)
    await vi.waitFor(() => expect(model.belongings).toMatch(/^\d+个标记、\d+个测量.*条轨迹/))
    // parseInt stops at the first character that is no digit, so this is the count of markers,
    // which the text names first.
    return Number.parseInt(model.belongings!, 10)
  }
  const inCloud = await markers()
  const place = placedAt({ type: 'Point', coordinates: [118, 24] })
  await mapObjects.add({ ...usualFields, ...place, objectType: 'marker', title: '', style: {} })
  expect(await markers()).toBe(inCloud + 1)
})

test('an account goes only after both questions, and takes its login along even when the page is gone', async () => {
  await server.signIn(10007)
  handRecordsTo('10007')
  const life = new PageLife()
  // The first round says no at once, the second only to the second question. Either way the
  // account and the login must still be there.
  for (const answers of [[false], [true, false]]) {
    await new AccountRemovalModel(life, async () => answers.shift() ?? false).start()
  }
  expect([session.signedIn, server.users.find(10007)?.id]).toEqual([true, 10007])

  const answers = new LargeStore('lastAnswers')
  for (const id of [10006, 10007]) await answers.set(`catchHome@${id}`, [])
  const removal = new AccountRemovalModel(life, async () => true).start()
  // Ends the page only once the request is under way: from then on the removal has to finish
  // without it.
  await vi.waitFor(() =>
    expect(calls.mock.calls.map(([url]) => String(url)).join()).toContain('destroyAccount'),
  )
  life.end()
  await removal
  expect([session.signedIn, server.users.find(10007)]).toEqual([false, undefined])
  // Only the answers kept under the removed account's id may go; those of 10006 stay.
  const kept = await Promise.all([10006, 10007].map(id => answers.get(`catchHome@${id}`)))
  expect(kept).toEqual([[], undefined])
})

test('what a phone cannot remove of an account that is gone is shown to nobody, and goes at the next start', async () => {
  const place = placedAt({ type: 'Point', coordinates: [118, 24] })
  const add = (title: string) =>
    mapObjects.add({ ...usualFields, ...place, objectType: 'marker', title, style: {} })
  const titles = () => mapObjects.live.map(({ title }) => title)
  await server.signIn(10015)
  handRecordsTo('10015')
  await add('老地方')
  // Makes every delete in the database fail, so the account goes on the server while its marker
  // stays on the phone.
  const refusal = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(() => {
    throw new DOMException('', 'UnknownError')
  })
  await new AccountRemovalModel(new PageLife(), async () => true).start()
  refusal.mockRestore()
  expect(user.told).toMatch('下次打开应用时会清除')
  await add('新地方')
  // The old marker is still stored but no longer shown, and its account is remembered for the next
  // try.
  expect([titles(), goneAccounts()]).toEqual([['新地方'], ['10015']])

  expect(await forgetGoneAccounts()).toBe(true)
  expect([titles(), goneAccounts()]).toEqual([['新地方'], []])
  await server.signIn(10016)
  handRecordsTo('10016')
  await moveGuestRecords()
  await vi.waitFor(() => expect(titles(), 'what a guest has made meanwhile').toEqual(['新地方']))
})

test('things of an account that is gone are offered to whoever signs in as its user did', async () => {
  const stop = noteLogins()
  const offer = async (id: number, phone?: string) => {
    beGuest()
    await session.saveLoginResult({ token: server.users.startSession(id), id, phone })
    handRecordsTo(String(id))
    // A new array rather than an emptied one, so what an earlier call returned stays as it was.
    user.asked = []
    await offerTo(String(id))
    return user.asked
  }
  const [one, another] = ['139****0001', '139****0002']
  await offer(10009, one)
  // Clears away what earlier tests left on the map, as the question below counts exactly one
  // marker.
  await mapObjects.delete(...mapObjects.live.map(({ id }) => id))
  const place = placedAt({ type: 'Point', coordinates: [118, 24] })
  await mapObjects.add({ ...usualFields, ...place, objectType: 'marker', title: '老地方', style: {} })
  expect(await offer(10010, one), 'while the account is there').toEqual([])
  server.users.remove(10009)
  const question = `这部手机上还有以前账号（${one}）的1个标记。如果是您的，就归到现在登录的账号。`
  expect(await offer(10011, another)).toEqual([])
  expect(await offer(10012), 'by WeChat').toEqual([])

  expect(await offer(10010, one)).toEqual([question])
  user.says = false
  user.asked = []
  // Two offers, one question: a no holds for the second. Signing in anew, as `offer` does further
  // down, asks again.
  await offerTo('10010')
  await offerTo('10010')
  expect(user.asked, 'until he has said that they are not his').toEqual([question])
  user.says = true
  expect(await offer(10010, one), 'after a slip').toEqual([question])
  await vi.waitFor(() => expect(mapObjects.live.map(({ title }) => title)).toEqual(['老地方']))
  stop()
})
