import { isPhoneFull } from '../../platform/isPhoneFull'

const codes = new Map([
  ['pending_local_attachment_upload', '附件尚未上传完成'],
  ['invalid_op', '存在无效操作'],
  ['sync_failed', '同步失败'],
  ['unknown_error', '未知错误'],
  ['pull_change_missing_objectPayload', '服务端对象载荷缺失'],
  ['pull_change_missing_folderPayload', '服务端文件夹载荷缺失'],
  ['pull_change_missing_tagPayload', '服务端标签载荷缺失'],
])

const patterns: [RegExp, string][] = [
  [/^pull_change_missing/, '服务端数据载荷缺失'],
  [/本地文件不存在/, '附件本地文件不存在'],
  [/socketexception|failed host lookup|connection/i, '网络连接异常'],
  [/timeout|timed out/i, '网络请求超时'],
  [/unauthorized|invalid token|401/i, '登录态失效'],
]

/** For the user: what a code or a server's own words mean. */
export const reasonText = (reason: string): string =>
  codes.get(reason) ?? patterns.find(([pattern]) => pattern.test(reason))?.[1] ?? reason

/** Why a whole exchange has failed. */
export function reasonOf(error: unknown): string {
  if (isPhoneFull(error)) return '手机空间不足'
  return reasonText((error instanceof Error && error.message) || 'unknown_error')
}

/** How often each reason came, the commonest first. */
export function countReasons(reasons: Iterable<string>): [reason: string, count: number][] {
  const counts = new Map<string, number>()
  for (const each of reasons) {
    const reason = each.trim() || 'sync_failed'
    counts.set(reason, (counts.get(reason) ?? 0) + 1)
  }
  return [...counts].sort(([a, m], [b, n]) => n - m || (a < b ? -1 : 1))
}

/** The two commonest reasons with how often each came, and how many others there are; empty for none. */
export function reasonsText(reasons: Iterable<string>): string {
  const ordered = countReasons(reasons)
  const named = ordered.slice(0, 2).map(([reason, count]) => `${reasonText(reason)} x${count}`)
  const others = ordered.length - named.length
  return named.join('；') + (others > 0 ? `；另有${others}种原因` : '')
}
