/** How many characters and photos each form takes. The app keeps to them, and the server takes no more. */
export const catchLimits = { longest: 3000, photos: 5 }
export const reviewLimits = { shortest: 10, longest: 500, photos: 3 }
export const ticketLimits = { longest: 500, photos: 9 }

/** Characters of a comment on a catch. */
export const longestComment = 500

/** So many photos are handed over together, to become a catch each. */
export const mostAtOnce = 9

/**
 * Where the slider for a length or weight ends, by the greatest that is known of the species. The user's fish may be
 * larger, but nobody believes more.
 */
export const sliderEnd = (greatest: number) => Math.max(2, Math.ceil(1.2 * greatest))
