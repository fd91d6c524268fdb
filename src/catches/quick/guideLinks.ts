import { showToast } from '../../common/popups/toast'
import { pushRoute } from '../../navigation/stack'
import { isWebAddress } from '../../web/addresses'

/** The welcome text is written for several apps of the maker, with names of its own for some pages. */
const routes: Record<string, string> = {
  '/fishCatch/detail': '/catch-fish-detail',
  '/fishCatch/fishCatchDetail': '/quan/post-detail',
  '/fishCatch/fishDic': '/fish-dic',
  '/fishCatch/collect': '/catch-collect',
  '/fishCatch/analysisList': '/analysis-records',
  '/fishCatch/publish': '/fish-catch-publish',
  '/myCatch/index': '/my-catch',
  '/fishBk/index': '/fish-bk',
}
const open = new Set([...Object.values(routes), '/me/group', '/catch-point', '/analysis-detail'])

/** The address in this app that a link of the welcome text means; nothing when it leads nowhere. */
export function routeOfLink(link: string): string | undefined {
  const [path = '', query] = link.trim().split('?')
  const named = `/${path
    .trim()
    .replace(/^\/pages\//, '')
    .replace(/^\//, '')}`
  const route = routes[named] ?? named
  if (!open.has(route)) return undefined
  return query ? `${route}?${query}` : route
}

export function openGuideLink(link: string) {
  if (isWebAddress(link.trim())) return showToast('暂不支持打开外部链接')
  const route = routeOfLink(link)
  if (route) void pushRoute(route)
  else showToast('当前链接暂不可用')
}
