/** Phones name their own albums in English. The first that fits holds. */
const names: [RegExp, string][] = [
  [/deleted|trash/, '最近删除'],
  [/recent/, '最近项目'],
  [/camera/, '相机'],
  [/screenshot/, '截屏'],
  [/download/, '下载项'],
  [/favou?rite/, '收藏'],
  [/video/, '视频'],
  [/all photo|^all$/, '所有照片'],
]

export const albumDisplayName = (name: string): string =>
  names.find(([pattern]) => pattern.test(name.toLowerCase()))?.[1] ?? name
