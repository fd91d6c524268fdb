/**
 * For a server that only switches between yes and no. If another phone has set the wish already, the first call undoes
 * it, so a second one follows. Gives the server's words for the state after that.
 */
export async function switchTo(
  wanted: boolean,
  send: () => Promise<string | undefined>,
): Promise<string | undefined> {
  const told = await send()
  return told && isOn(told) === !wanted ? send() : told
}

const isOn = (told: string) =>
  told.includes('取消') ? false : /关注|收藏|点赞/.test(told) ? true : undefined
