import { page } from '../navigation/page'

/** News and help of the server; opened with `{ articleId }`. */
export const articlePage = page(() => import('./ArticlePage').then(file => file.ArticlePage))

/** The articles that pages lead to. */
export const helpArticles = { questions: 1, quickCatch: 10, collectionBook: 12, catchPage: 13 }

/** What the maker tells the user. */
export const messageCenterPage = page(() =>
  import('./messages/MessageCenterPage').then(file => file.MessageCenterPage),
)

/** Gives true when the ticket has gone out. */
export const ticketCreatePage = page(() =>
  import('./tickets/TicketCreatePage').then(file => file.TicketCreatePage),
).returns<boolean>()

/** A ticket with its replies; opened with `{ ticketId }`. */
export const ticketDetailPage = page(() =>
  import('./tickets/TicketDetailPage').then(file => file.TicketDetailPage),
)
