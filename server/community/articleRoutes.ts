import { readFileSync } from 'node:fs'
import { refuse } from '../answers'
import type { ServerParts } from '../api'

/** Help and news by their numbers. */
export function articleRoutes({ api }: ServerParts) {
  api.get('/v1/news/detail/:id', ({ params }) => readArticle(params.whole('id')) ?? refuse('文章不存在'))
  // Phones say that they show the guide, and expect nothing back.
  api.get('/v1/news/getGuideInfo', () => undefined)
}

/** A file holds its `<title>`, then the text in HTML. */
function readArticle(id = 0): { title: string; content: string } | undefined {
  const file = new URL(`../samples/articles/${id}.html`, import.meta.url)
  try {
    const [, title = '', content = ''] = readFileSync(file, 'utf8').match(/<title>(.*?)<\/title>(.*)/s) ?? []
    return { title, content: content.trim() }
  } catch {
    return undefined
  }
}
