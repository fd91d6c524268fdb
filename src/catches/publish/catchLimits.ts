/** Characters and photos of one catch. The form keeps to them, and the server takes no more. */
export const catchLimits = { longest: 3000, photos: 5 }

/** So many photos are handed over together, to become a catch each. */
export const mostAtOnce = 9
