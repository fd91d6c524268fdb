/** Of these addresses, which commas divide, the paths of those that lie on our own image host. */
export const ownPictures = (addresses = '', most: number): string[] =>
  addresses
    .split(',')
    .flatMap(address => /\/files\/[\w-]+\.jpg$/.exec(address.trim()) ?? [])
    .slice(0, most)
