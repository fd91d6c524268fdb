import { optional, orElse, record, text } from '../common/values'
import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'

const readArticle = record({ title: optional(text), content: orElse(text, '') })

export const fetchArticle = (id: number, signal: AbortSignal) =>
  fetchData(
    apiGet(`/v1/news/detail/${id}`, {}, { signal }),
    orElse(readArticle, { content: '' }),
    '加载失败，请稍后重试',
  )
