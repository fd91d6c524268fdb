/** How many characters and photos each form takes. The app keeps to them, and the server takes no more. */
export const catchLimits = { longest: 3000, photos: 5 }
export const reviewLimits = { shortest: 10, longest: 500, photos: 3 }
export const ticketLimits = { longest: 500, photos: 9 }

/** Characters of a comment on a catch. */
export const longestComment = 500

/** So many photos are handed over together, to become a catch each. */
export const mostAtOnce = 9
