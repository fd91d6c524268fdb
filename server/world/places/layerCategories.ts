/** What can be switched on the map: groups of kinds, under the app's numbers. */
export const layerCategories = [
  group(1, '水域', '江河湖库', [
    [6, '河流', '河流与运河'],
    [7, '湖库', '湖泊与水库'],
  ]),
  group(2, '钓点', '可以下竿的地方', [
    [8, '钓点', '野钓点位'],
    [9, '钓场', '收费钓场'],
    [10, '桥梁', '跨水桥梁'],
    [12, '渔获', '钓友晒出的渔获'],
  ]),
  group(3, '站点', '水质、水文与潮汐', [
    [13, '水质站点', '水质监测站'],
    [14, '水文站点', '水位观测站'],
    [15, '潮汐观测站', '潮汐预报站'],
  ]),
  group(4, '周边', '补给与鲜货', [
    [17, '渔具店', '渔具与鱼饵'],
    [18, '菜市场', '水产与菜市场'],
  ]),
]

function group(id: number, name: string, des: string, children: [id: number, name: string, des: string][]) {
  const subList = children.map(([id, name, des]) => ({ id, name, des, icon: '', show: 1, subList: [] }))
  return { id, name, des, icon: '', show: 1, subList }
}
