/** Characters and photos of a ticket or a reply. The form keeps to them, and the server takes no more. */
export const ticketLimits = { longest: 500, photos: 9 }
