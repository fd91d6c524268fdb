/** The share of all species, in percent, at which each level from the second on begins. */
export const levelBorders = [15, 40, 70, 90]

/** From 0, for whoever has caught nothing yet, to 5. */
export const collectionLevel = (collected: number, all: number): number =>
  collected === 0 || all === 0 ? 0 : 1 + levelBorders.filter(border => collected * 100 >= border * all).length
