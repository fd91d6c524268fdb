/** Characters and photos of a review. The form keeps to them, and the server takes nothing else. */
export const reviewLimits = { shortest: 10, longest: 500, photos: 3 }
