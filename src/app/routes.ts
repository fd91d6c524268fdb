import {
  aboutPage,
  accountRemovalPage,
  loginPage,
  profileEditPage,
  settingsPage,
  userCenterPage,
} from '../account/pages'
import { wholeNumber } from '../base/values'
import {
  catchDetailPage,
  catchFootprintsPage,
  catchPublishPage,
  catchRecordsPage,
  myCatchPage,
} from '../catches/pages'
import {
  articlePage,
  helpArticles,
  messageCenterPage,
  ticketCreatePage,
  ticketDetailPage,
} from '../community/pages'
import { fishCollectionBookPage, fishDictionaryPage, fishEncyclopediaPage } from '../fish/pages'
import type { PageHandle } from '../navigation/page'
import { page, readyPage } from '../navigation/page'
import type { Destination, RouteTable } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { analysisHistoryPage, analysisReportPage } from '../reports/pages'
import { isPrivacyAgreed } from '../store/agreement'
import { session } from '../store/session'
import { AgreementPage } from './agreement/AgreementPage'
import { StartPage } from './StartPage'
import { toolboxPage } from './toolbox/pages'

const mainPage = page(() => import('./main/MainScreen').then(file => file.MainScreen))
const agreementBlockPage = page(() =>
  import('./agreement/AgreementBlockPage').then(file => file.AgreementBlockPage),
)
const workshopPage = page(() => import('./workshop/WorkshopPage').then(file => file.WorkshopPage))
const errorPage = page(() => import('./ErrorPage').then(file => file.ErrorPage))

type Route = (query: URLSearchParams) => Destination

function route<Props extends object>(
  name: string,
  handle: PageHandle<Props, unknown>,
  ...[props]: Record<never, never> extends Props
    ? [props?: (query: URLSearchParams) => Props]
    : [props: (query: URLSearchParams) => Props]
): Route {
  return query => ({ name, handle: handle as never, props: props?.(query) ?? {} })
}

/** Every page that has an address, and how it gets its arguments. */
const table: Record<string, Route> = {
  '/': route('splash', readyPage(StartPage)),
  '/login': route('login', loginPage),
  '/privacy': route('privacy', readyPage(AgreementPage)),
  '/privacy-block': route('privacyBlock', agreementBlockPage),
  '/main': route('main', mainPage),
  '/profile': route('profile', userCenterPage),
  '/settings': route('settings', settingsPage),
  '/edit-profile': route('edit_profile', profileEditPage),
  '/about': route('about', aboutPage),
  '/destroy-account': route('destroy_account', accountRemovalPage),
  '/toolbox': route('toolbox', toolboxPage),
  '/analysis-records': route('analysis_records', analysisHistoryPage),
  '/analysis-detail': route('analysis_detail', analysisReportPage, query => ({
    id: query.get('id') ?? query.get('reportId') ?? '',
  })),
  '/quan/post-detail': route('quan_post_detail', catchDetailPage, query => ({
    id: query.get('detailId') ?? query.get('id') ?? '',
  })),
  '/fish-bk': route('fish_bk', fishEncyclopediaPage),
  '/fish-dic': route('fish_dic', fishDictionaryPage, query => ({
    fishId: query.get('fishId') ?? query.get('id') ?? '',
  })),
  '/my-catch': route('my_catch', myCatchPage),
  '/catch-fish-detail': route('catch_fish_detail', catchRecordsPage, query => ({
    fishId: query.get('fishId') ?? query.get('id') ?? undefined,
    fishName: query.get('fishName') ?? undefined,
    recordSpotId: query.get('recordSpotId') ?? undefined,
    monthOnly: query.get('month') === '1',
  })),
  '/catch-collect': route('catch_collect', fishCollectionBookPage),
  '/catch-point': route('catch_point', catchFootprintsPage),
  '/fish-catch-publish': route('fish_catch_publish', catchPublishPage, query => ({
    catchId: query.get('catchId') ?? query.get('id') ?? undefined,
  })),
  '/me/group': route('group', articlePage, query => ({
    articleId: wholeNumber(query.get('articleId')) ?? helpArticles.questions,
  })),
  '/messages': route('message_center', messageCenterPage),
  '/ticket/create': route('ticket_create', ticketCreatePage),
  '/ticket/detail': route('ticket_detail', ticketDetailPage, query => ({ ticketId: query.get('id') ?? '' })),
  '/workshop': route('', workshopPage),
}

/** Before the agreement, every other path leads to it. */
const openToAll = ['/', '/privacy', '/privacy-block']

/** A guest gets to these over the login page. */
const forUsers = [
  '/edit-profile',
  '/destroy-account',
  '/analysis-records',
  '/analysis-detail',
  '/messages',
  '/ticket/create',
  '/ticket/detail',
  '/my-catch',
  '/catch-fish-detail',
  '/catch-collect',
  '/catch-point',
  '/fish-catch-publish',
]

export const routes: RouteTable = {
  resolve(address) {
    const [path = '', query] = address.split('?')
    const found = table[path]
    return found
      ? found(new URLSearchParams(query))
      : { name: '', handle: errorPage as never, props: { message: `没有这个地址：${path}` } }
  },
  guard(address) {
    const [path = ''] = address.split('?')
    if (!isPrivacyAgreed() && !openToAll.includes(path)) return '/privacy'
    return !session.signedIn && forUsers.includes(path) ? '/login' : address
  },
  opened(name) {
    if (name) reportRetentionEvent('page_view', name)
  },
}
