/*
 * Stores reviews with their tags and useful marks in SQLite, and works out ratings and tag counts
 * from the rows at each call. `add` writes a review and has `tag` derive its tags from the text in
 * the same transaction; `page`, `ratingOf` and `tagsOf` read them back by place. These four pass
 * the place through `wholeWaterId`, so that what is written under one part of a water is found
 * under another. Marks go through `findUseful` and `toggleUseful`, while triggers in the database
 * keep their number.
 */
import { meanOf, rounded } from '../../src/base/numbers'
import type { User } from '../account/users'
import type { Database } from '../database'
import { onRepeat, withDraftIds } from '../draftIds'
import { wholeWaterId } from '../world/geography/waterAt'
import { tagsIn } from './reviewTags'

export interface NewReview {
  /** Of a place or water of any kind. */
  placeId: number
  userId: number
  /** Whole stars, 1 to 5. */
  rating: number
  content: string
  /** On the image host. */
  pictures?: string[]
  /** Milliseconds; now, unless it says otherwise. */
  createdAt?: number
  /** Of the phone's own choice: the same for each time that it sends this review. */
  draftId?: string
}

interface Review extends Required<Omit<NewReview, 'draftId'>> {
  id: number
  tags: string[]
  usefulCount: number
  isUseful: boolean
}

/**
 * The triggers keep `useful_num` equal to the rows in `useful_reviews`, so code adds or deletes
 * rows there and leaves the number alone. Tags and marks go with their review by the cascade,
 * which SQLite follows only while foreign keys are switched on. `review_tags` repeats the place
 * and time of the review, so tags can be counted for a place without a join.
 */
const tables = `
  CREATE TABLE reviews (
    id INTEGER PRIMARY KEY AUTOINCREMENT, place_id INTEGER NOT NULL, user_id INTEGER NOT NULL,
    rating INTEGER NOT NULL, content TEXT NOT NULL, pictures TEXT NOT NULL, created_at INTEGER NOT NULL,
    useful_num INTEGER NOT NULL DEFAULT 0);
  ${withDraftIds('reviews')}
  CREATE INDEX reviews_by_news ON reviews (place_id, created_at);
  -- With what \`ratingOf\` counts.
  CREATE INDEX reviews_by_author ON reviews (place_id, user_id, rating);
  CREATE INDEX reviews_of_user ON reviews (user_id, place_id);

  CREATE TABLE review_tags (
    place_id INTEGER NOT NULL, tag TEXT NOT NULL, created_at INTEGER NOT NULL,
    review_id INTEGER NOT NULL REFERENCES reviews ON DELETE CASCADE,
    PRIMARY KEY (place_id, tag, created_at, review_id)) WITHOUT ROWID;
  CREATE INDEX tags_of_review ON review_tags (review_id);

  CREATE TABLE useful_reviews (
    review_id INTEGER NOT NULL REFERENCES reviews ON DELETE CASCADE, user_id INTEGER NOT NULL,
    PRIMARY KEY (review_id, user_id)) WITHOUT ROWID;
  CREATE INDEX useful_reviews_of_user ON useful_reviews (user_id);
  CREATE TRIGGER review_found_useful AFTER INSERT ON useful_reviews BEGIN
    UPDATE reviews SET useful_num = useful_num + 1 WHERE id = NEW.review_id;
  END;
  CREATE TRIGGER review_useful_no_more AFTER DELETE ON useful_reviews BEGIN
    UPDATE reviews SET useful_num = useful_num - 1 WHERE id = OLD.review_id;
  END;
`

/**
 * The values must come in the order of the columns named here, as `add` lists them. `created_at`
 * is not among the columns handed to `onRepeat`, so a review that is sent again keeps its first
 * time.
 */
const insert = `
  INSERT INTO reviews (place_id, user_id, rating, content, pictures, created_at, draft_id)
    VALUES (?, ?, ?, ?, ?, ?, ?) ${onRepeat(['place_id', 'rating', 'content', 'pictures'])}
    RETURNING id, created_at AS createdAt`

/**
 * Holds the first placeholder of the query, the viewer's id. Without a viewer no row matches, and
 * `isUseful` is false. Tags are joined with commas and split again in `page`, so no tag may
 * contain a comma.
 */
const columns = `
  id, place_id AS placeId, user_id AS userId, rating, content, pictures, created_at AS createdAt,
  useful_num AS usefulCount,
  EXISTS (SELECT 1 FROM useful_reviews WHERE review_id = reviews.id AND user_id = ?) AS isUseful,
  (SELECT group_concat(tag) FROM review_tags WHERE review_id = reviews.id) AS tags`

/**
 * A review as the database gives it: pictures as JSON text, tags as one string or nothing.
 */
type ReviewRow = Omit<Review, 'pictures' | 'tags'> & { pictures: string; tags?: string }

interface PageOptions {
  /** Only those that say this. */
  tag?: string
  /** From 1. */
  page?: number
  size: number
}

/** What users say about waters, spots, shops and all other places; every star and number of reviews comes from here. */
export class Reviews {
  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    database.tables('reviews', [tables])
  }

  add({ createdAt: now = this.now(), pictures = [], ...review }: NewReview): number {
    const { userId, rating, content, draftId } = review
    const placeId = wholeWaterId(review.placeId)
    // Together, so that no review is ever stored without its tags or keeps those of an older text.
    return this.database.transaction(() => {
      const row = [placeId, userId, rating, content, JSON.stringify(pictures), now, draftId]
      // Id and time are taken from the stored row, not from the arguments: for a repeated draft
      // they are those of the first review, and the tags must carry the same.
      const { id, createdAt } = this.database.get<{ id: number; createdAt: number }>(insert, ...row)!
      this.tag({ id, placeId, content, createdAt })
      return id
    })
  }

  private tag({ id, placeId, content, createdAt }: Pick<Review, 'id' | 'placeId' | 'content' | 'createdAt'>) {
    // Removes what the earlier text of a repeated draft gave; for a new review there is nothing to
    // delete.
    this.database.run('DELETE FROM review_tags WHERE review_id = ?', id)
    for (const tag of tagsIn(content))
      this.database.run('INSERT INTO review_tags VALUES (?, ?, ?, ?)', placeId, tag, createdAt, id)
  }

  /** Newest first. */
  page(placeId: number, viewer: User | undefined, { tag, page = 1, size }: PageOptions): Review[] {
    const id = wholeWaterId(placeId)
    // Only fixed text goes into the SQL, while the place and the tag are bound as values.
    const [condition, values] = tag
      ? ['id IN (SELECT review_id FROM review_tags WHERE place_id = ? AND tag = ?)', [id, tag]]
      : ['place_id = ?', [id]]
    // Values fill the placeholders from left to right: viewer, condition, size, offset. Page 3 of
    // size 10 skips (3 − 1) × 10 = 20 rows. The id settles the order of reviews from the same
    // millisecond, which could otherwise change from page to page.
    return this.database
      .all<ReviewRow>(
        `SELECT ${columns} FROM reviews WHERE ${condition} ORDER BY created_at DESC, id DESC LIMIT ? OFFSET ?`,
        ...[viewer?.id, ...values, size, (page - 1) * size],
      )
      .map(({ pictures, tags, ...review }) => ({
        ...review,
        pictures: JSON.parse(pictures),
        tags: tags?.split(',') ?? [],
      }))
  }

  /**
   * How many people gave each number of stars, by their last review, and the average with one decimal; that is missing
   * without reviews. The total counts all reviews.
   */
  ratingOf(placeId: number): { average?: number; total: number; stars: { rating: number; count: number }[] } {
    // With a single `max()`, SQLite takes the bare column `rating` from the row that has the
    // maximum, here each user's latest review. Without `max(id)`, though its value is never read,
    // the rating could come from any of his reviews. Someone who gave 1, 1 and 4 yields rating 4
    // and `written` 3.
    const people = this.database.all<{ rating: number; written: number }>(
      'SELECT rating, max(id), count(*) AS written FROM reviews WHERE place_id = ? GROUP BY user_id',
      wholeWaterId(placeId),
    )
    const ratings = people.map(({ rating }) => rating)
    const countOf = (stars: number) => ratings.filter(rating => rating === stars).length
    // Stars that nobody gave are missing from the list, and the rest stand in no set order.
    return {
      stars: [...new Set(ratings)].map(rating => ({ rating, count: countOf(rating) })),
      total: people.reduce((sum, { written }) => sum + written, 0),
      average: people.length > 0 ? rounded(meanOf(ratings), 1) : undefined,
    }
  }

  /** Most frequent first. */
  tagsOf(placeId: number): { tag: string; count: number }[] {
    // Counts reviews, not people: unlike in the stars, someone who says the same in two reviews
    // counts twice.
    const sql =
      'SELECT tag, count(*) AS count FROM review_tags WHERE place_id = ? GROUP BY tag ORDER BY count DESC'
    return this.database.all(sql, wholeWaterId(placeId))
  }

  has(id = 0): boolean {
    return this.database.has('SELECT 1 FROM reviews WHERE id = ?', id)
  }

  /** Gives whose it was and the photos that it showed; nothing when there is none. */
  remove(id: number): { userId: number; pictures: string[] } | undefined {
    // Deletes and reads in one statement, as the owner and photos can't be looked up afterwards.
    // The picture files stay; `removeReview` sees to them.
    const sql = 'DELETE FROM reviews WHERE id = ? RETURNING user_id AS userId, pictures'
    const gone = this.database.get<{ userId: number; pictures: string }>(sql, id)
    return gone && { ...gone, pictures: JSON.parse(gone.pictures) }
  }

  /**
   * A second mark by the same user is ignored, so the trigger doesn't run and the number stays
   * right.
   */
  findUseful(id: number, userId: number) {
    this.database.run('INSERT OR IGNORE INTO useful_reviews VALUES (?, ?)', id, userId)
  }

  /** Says whether the user finds it useful now: as is wanted, or else not as before. */
  toggleUseful(id: number, userId: number, wanted?: boolean): boolean {
    const sql = 'DELETE FROM useful_reviews WHERE review_id = ? AND user_id = ?'
    // The delete comes first in any case, as its number of changes tells how things stood. If the
    // mark existed and is wanted, it is put back, and the count goes down and up by one.
    const wasUseful = this.database.run(sql, id, userId).changes > 0
    const isUseful = wanted ?? !wasUseful
    if (isUseful) this.findUseful(id, userId)
    return isUseful
  }
}
