/*
 * Runs `uploadFile` against two mocked neighbours, `apiGet` for the upload pass and `sendFiles`
 * for the transfer, while reading the source, building the form and choosing the error stay real.
 * The tests vary one answer, the source or the deployment, then check the address, the error text
 * or what reached the mocks.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { deployment } from '../platform/deployment'
import { apiGet } from './api'
import { sendFiles } from './sendFiles'
import { uploadFile } from './upload'

vi.mock('./api', () => ({ apiGet: vi.fn() }))
vi.mock('./sendFiles', () => ({ sendFiles: vi.fn() }))
const askPass = vi.mocked(apiGet)
const sent = vi.mocked(sendFiles)

const pass = { code: 100, data: { url: '/upload', authorization: 'a', policy: 'p' } }
const picture = new Blob(['jpeg'])
const stored = (body: object, status = 200) => ({ status, body })

// The reset also drops recorded calls and unused one-time answers, so `lastCall` and
// `not.toHaveBeenCalled` speak of the current test alone.
beforeEach(() => {
  askPass.mockReset().mockResolvedValue(pass)
  sent.mockReset().mockResolvedValue(stored({ url: '/files/1.jpg' }))
})

test('a picture gets its address on the image host, in a folder that the server knows', async () => {
  // Holds for the first request only: after `catch` is refused, the second request, for `users`,
  // gets the usual pass.
  askPass.mockResolvedValueOnce({ code: 500, msg: 'invalid path' })
  await expect(uploadFile(picture, 'catch')).resolves.toBe(`${deployment.imageHost}/files/1.jpg`)
  expect(askPass.mock.calls.map(([path]) => path)).toEqual(['/v1/getUpToken/catch', '/v1/getUpToken/users'])
})

test.each([
  [{ code: 500, msg: '服务器维护中' }, '服务器维护中'],
  [{ code: 100, data: null }, '获取上传凭证失败'],
  [{ code: 100, data: { url: '/upload', policy: 'p' } }, '上传凭证字段缺失'],
])('without a whole pass, %j, nothing is sent', async (answer, message) => {
  askPass.mockResolvedValue(answer)
  await expect(uploadFile(picture)).rejects.toThrow(message)
  expect(sent).not.toHaveBeenCalled()
})

test.each([
  [stored({ url: '/files/1.jpg' }, 201), '上传失败: HTTP 201'],
  [stored({ url: '' }), '上传响应缺少url'],
])('an odd answer of the image host', async (answer, message) => {
  sent.mockResolvedValue(answer)
  await expect(uploadFile(picture)).rejects.toThrow(message)
})

// Only png, webp and gif keep their own ending, so `image/jpeg` and a missing type both come out
// as jpg.
test.each([
  ['image/jpeg', 'picture.jpg'],
  ['image/png', 'picture.png'],
  ['', 'picture.jpg'],
])('a host can judge a picture of the type "%s" by its name', async (type, name) => {
  await uploadFile(new Blob(['bytes'], { type }))
  expect((sent.mock.lastCall![1].body as FormData).get('file')).toMatchObject({ name })
})

test("the maker's host gets no field that only our server knows", async () => {
  const fieldsOf = async () => {
    await uploadFile(picture, 'users', { uploadId: 'one' })
    return [...(sent.mock.lastCall![1].body as FormData).keys()]
  }
  expect(await fieldsOf()).toContain('uploadId')
  vi.spyOn(deployment, 'ownServer', 'get').mockReturnValue(false)
  // The exact list also fixes the order: the file goes last, after the fields.
  expect(await fieldsOf()).toEqual(['authorization', 'policy', 'file'])
})

test('a file that has vanished is missed before the server is asked', async () => {
  // `readFile` swallows the failed fetch and throws its own error before `fetchUploadPass` runs.
  await expect(uploadFile('blob:gone')).rejects.toThrow('文件不存在: blob:gone')
  expect(askPass).not.toHaveBeenCalled()
})
