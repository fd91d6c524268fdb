/** The five tabs, in their order; the names are those of the usage events. */
export const mainTabs = ['map', 'toolbox', 'weather', 'fish', 'mine'] as const
export type MainTab = (typeof mainTabs)[number]

export const tabLabels: Record<MainTab, string> = {
  map: '地图',
  toolbox: '工具箱',
  weather: '天气',
  fish: '鱼情',
  mine: '我的',
}
