/*
 * Joins the articles on freshwater fish, sea fish and the collective entry for the rest into one
 * table by species id, and answers questions from it.
 */
import type { Article } from './article'
import { freshwaterArticles } from './freshwaterArticles'
import { otherArticle, otherFish } from './otherFish'
import { seaArticles } from './seaArticles'
import { weightLimit } from './sizes'

const articles: Record<string, Article> = {
  ...freshwaterArticles,
  ...seaArticles,
  [otherFish.id]: otherArticle,
}

/**
 * An unknown id yields undefined despite the type, and the functions below throw on it.
 */
export const articleOn = (speciesId: string): Article => articles[speciesId]!

/** The most usual first. */
export const localNamesOf = (speciesId: string): string[] =>
  articleOn(speciesId).localNames.trim().split(/\s+/)

/** Kilograms of the greatest that is known. */
export const greatestWeight = (speciesId: string): number | undefined =>
  articleOn(speciesId).heaviest ?? weightLimit(speciesId)
