/** What a pufferfish does to whoever eats it. There is no page of it, which would be a fish to catch. */
export const pufferWarning = '河鲀有剧毒，煮熟也去不掉，误食会致命。不要吃，也不要送人'

/** Its names, as people search for it; 马面鲀 and its kin are no pufferfish and may be eaten. */
export const isPuffer = (name: string) =>
  /河\s*[豚鲀]|[东東]方鲀|兔头鲀|[鸡雞]泡鱼|气泡鱼|气鼓鱼|[廷艇][巴鲅]鱼?|^鲀$/.test(name)
