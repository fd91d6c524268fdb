import type { Article } from './article'
import { freshwaterArticles } from './freshwaterArticles'
import { seaArticles } from './seaArticles'

const articles: Record<string, Article> = { ...freshwaterArticles, ...seaArticles }

export const articleOn = (speciesId: string): Article => articles[speciesId]!
