/** What the server says of a water where nobody may fish now. */
export const closedTag = '禁钓'
