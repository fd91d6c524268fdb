/** What the server says of a place where nobody may fish now. */
export const closedTag = '禁钓'

export const isClosed = ({ tags }: { tags: readonly string[] }) => tags.includes(closedTag)
