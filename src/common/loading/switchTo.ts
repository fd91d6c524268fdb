/**
 * For a server that only switches between yes and no: what another phone, or the user before his login, had done
 * already, it would undo. Gives its words for what holds then.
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
