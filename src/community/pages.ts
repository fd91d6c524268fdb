import { page } from '../navigation/page'

/** News and help of the server; opened with `{ articleId }`. */
export const articlePage = page(() => import('./ArticlePage').then(file => file.ArticlePage))

/** The articles that pages lead to. */
export const helpArticles = { questions: 1, catchPage: 13 }
