/*
 * Turns an address into the page to open, or into another address that has to come first. `table`
 * holds a route for each known path, built by one of three helpers that differ in what they ask of
 * the user. `resolve` splits the address and lets the route read its arguments from the query,
 * while `guard` only asks the route's condition and never builds a page. Both read the same table,
 * so a new address needs just one entry there.
 */
import {
  aboutPage,
  accountRemovalPage,
  loginPage,
  profileEditPage,
  settingsPage,
  userCenterPage,
} from '../account/pages'
import { wholeNumber } from '../base/readers'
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
import { type PageHandle, page, readyPage } from '../navigation/page'
import type { Destination, RouteTable } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { analysisHistoryPage, analysisReportPage } from '../reports/pages'
import { isPrivacyAgreed } from '../store/agreement'
import { session } from '../store/session'
import { AgreementPage } from './agreement/AgreementPage'
import { StartPage } from './StartPage'
import { toolboxPage } from './toolbox/pages'

/**
 * The imports stand inside functions, so naming a page here does not load its code.
 */
const mainPage = page(() => import('./main/MainScreen').then(file => file.MainScreen))
const agreementBlockPage = page(() =>
  import('./agreement/AgreementBlockPage').then(file => file.AgreementBlockPage),
)
const workshopPage = page(() => import('./workshop/WorkshopPage').then(file => file.WorkshopPage))
const errorPage = page(() => import('./ErrorPage').then(file => file.ErrorPage))

interface Route {
  /**
   * Where an entry accepts two parameter names, the one asked first wins:
   * `/quan/post-detail?detailId=7&id=9` opens 7.
   */
  destination: (query: URLSearchParams) => Destination
  /** What has to come first, if anything. */
  before: () => string | undefined
}

/**
 * Takes the condition first and the page afterwards, so that one condition serves many entries.
 * The type of the last parameter lets an entry leave out its query reader only if the page can do
 * without any arguments; a page with a required one does not compile without it.
 */
const route =
  (before: Route['before']) =>
  <Props extends object>(
    name: string,
    handle: PageHandle<Props, unknown>,
    ...[props]: Record<never, never> extends Props
      ? [props?: (query: URLSearchParams) => Props]
      : [props: (query: URLSearchParams) => Props]
  ): Route => ({
    before,
    // Without a reader the page gets an empty object, and its own defaults hold: `/toolbox` leaves
    // `inTab` unset, so that page shows its way back.
    destination: query => ({ name, handle: handle as never, props: props?.(query) ?? {} }),
  })

/**
 * A function and not a value, because the answer changes while the app runs.
 */
const agreement = () => (isPrivacyAgreed() ? undefined : '/privacy')

/** Each address says who gets to its page: anybody, whoever has agreed to the terms, or only who is signed in. */
const forAnybody = route(() => undefined)
const forGuests = route(agreement)
/**
 * The terms come before the login: whoever has neither agreed nor signed in is sent to `/privacy`,
 * and to `/login` only when asked again after agreeing.
 */
const forUsers = route(() => agreement() ?? (session.signedIn ? undefined : '/login'))

/** Every page that has an address, and how it gets its arguments. */
const table: Record<string, Route> = {
  '/': forAnybody('splash', readyPage(StartPage)),
  '/login': forGuests('login', loginPage),
  '/privacy': forAnybody('privacy', readyPage(AgreementPage)),
  '/privacy-block': forAnybody('privacyBlock', agreementBlockPage),
  '/main': forGuests('main', mainPage),
  '/profile': forGuests('profile', userCenterPage),
  '/settings': forGuests('settings', settingsPage),
  '/edit-profile': forUsers('edit_profile', profileEditPage),
  '/about': forGuests('about', aboutPage),
  '/destroy-account': forUsers('destroy_account', accountRemovalPage),
  '/toolbox': forGuests('toolbox', toolboxPage),
  '/analysis-records': forUsers('analysis_records', analysisHistoryPage),
  '/analysis-detail': forUsers('analysis_detail', analysisReportPage, query => ({
    id: query.get('id') ?? query.get('reportId') ?? '',
  })),
  '/quan/post-detail': forGuests('quan_post_detail', catchDetailPage, query => ({
    id: query.get('detailId') ?? query.get('id') ?? '',
  })),
  '/fish-bk': forGuests('fish_bk', fishEncyclopediaPage),
  '/fish-dic': forGuests('fish_dic', fishDictionaryPage, query => ({
    fishId: query.get('fishId') ?? query.get('id') ?? '',
  })),
  '/my-catch': forUsers('my_catch', myCatchPage),
  '/catch-fish-detail': forUsers('catch_fish_detail', catchRecordsPage, query => ({
    fishId: query.get('fishId') ?? query.get('id') ?? undefined,
    fishName: query.get('fishName') ?? undefined,
    recordSpotId: query.get('recordSpotId') ?? undefined,
    monthOnly: query.get('month') === '1',
  })),
  '/catch-collect': forUsers('catch_collect', fishCollectionBookPage),
  '/catch-point': forUsers('catch_point', catchFootprintsPage),
  '/fish-catch-publish': forUsers('fish_catch_publish', catchPublishPage, query => ({
    catchId: query.get('catchId') ?? query.get('id') ?? undefined,
  })),
  '/me/group': forGuests('group', articlePage, query => ({
    articleId: wholeNumber(query.get('articleId')) ?? helpArticles.questions,
  })),
  '/messages': forUsers('message_center', messageCenterPage),
  '/ticket/create': forUsers('ticket_create', ticketCreatePage),
  '/ticket/detail': forUsers('ticket_detail', ticketDetailPage, query => ({
    ticketId: query.get('id') ?? '',
  })),
  '/workshop': forGuests('', workshopPage),
}

/**
 * What the page stack gets from `startApp` by `setRoutes`.
 */
export const routes: RouteTable = {
  resolve(address) {
    // For `/ticket/detail?id=5` the path is `/ticket/detail` and the query `id=5`. Without a
    // question mark the query is undefined, which `URLSearchParams` takes as empty, so the readers
    // find null for each parameter.
    const [path = '', query] = address.split('?')
    const found = table[path]
    return found
      ? found.destination(new URLSearchParams(query))
      : { name: '', handle: errorPage as never, props: { message: `没有这个地址：${path}` } }
  },
  // Gives back the address itself when nothing stands in the way. An unknown path asks for the
  // agreement too, so the error page does not show before the terms are accepted.
  guard(address) {
    const [path = ''] = address.split('?')
    return (table[path]?.before ?? agreement)() ?? address
  },
  // A page without a name is left out of the usage events.
  opened(name) {
    if (name) reportRetentionEvent('page_view', name)
  },
}
