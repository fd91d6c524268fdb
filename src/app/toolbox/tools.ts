import { ChartSpline, CloudSun, Compass, type LucideIcon, MoonStar, Satellite } from 'lucide-react'
import { requireSignIn } from '../../account/requireSignIn'
import { fishingIndexPage } from '../../fish/pages'
import { currentLocation } from '../../location/currentLocation'
import { compassPage } from '../../location/pages'
import type { PageLife } from '../../navigation/PageLife'
import { push } from '../../navigation/stack'
import { reportRetentionEvent } from '../../net/usageLog'
import { session } from '../../store/session'
import { moonPage } from '../../tides/pages'
import { openWeatherCloudMap } from '../../weather/openWeatherCloudMap'
import { weatherPage } from '../../weather/pages'
import type { TabPlace } from '../main/MainModel'

/** From where a tool is opened. */
export interface Toolbox {
  life: PageLife
  /** The place that the tools work for; without one, where the user is. */
  place?: TabPlace
}

export interface Tool {
  /** Its name in the usage events. */
  kind: string
  title: string
  icon: LucideIcon
  colour: string
  open: (toolbox: Toolbox) => unknown
}

const compass: Tool = {
  kind: 'compass',
  title: '指南针',
  icon: Compass,
  colour: '#14b8a6',
  open: () => push(compassPage),
}

export const fishingIndex: Tool = {
  kind: 'fishingIndex',
  title: '钓鱼指数',
  icon: ChartSpline,
  colour: '#3b82f6',
  open: openFishingIndex,
}

const realtimeWeather: Tool = {
  kind: 'realtimeWeather',
  title: '实时天气',
  icon: CloudSun,
  colour: '#06b6d4',
  open: toolbox => push(weatherPage, placeOf(toolbox)),
}

const weatherCloudMap: Tool = {
  kind: 'weatherCloudMap',
  title: '气象云图',
  icon: Satellite,
  colour: '#6366f1',
  open: ({ life }) => openWeatherCloudMap(life),
}

const moonPhase: Tool = {
  kind: 'moonPhase',
  title: '月相',
  icon: MoonStar,
  colour: '#a855f7',
  open({ place }) {
    const position = place?.position ?? currentLocation.position
    return push(moonPage, { latitude: position?.lat, longitude: position?.lng })
  },
}

/** As the page shows them. */
export const toolGroups = [
  { title: '地图工具', colour: 'var(--primary)', tools: [compass] },
  { title: '垂钓助手', colour: 'var(--success)', tools: [fishingIndex, realtimeWeather, weatherCloudMap] },
  { title: '通用辅助', colour: 'var(--warning)', tools: [moonPhase] },
]

export function openTool(tool: Tool, toolbox: Toolbox) {
  reportRetentionEvent(`toolbox_click_${tool.kind}`, `工具箱点击:${tool.title}`)
  return tool.open(toolbox)
}

/** An address is no name for a whole area, so the pages find that themselves. */
const placeOf = ({ place }: Toolbox) => ({ place: place && { position: place.position } })

async function openFishingIndex(toolbox: Toolbox) {
  if (!session.signedIn) {
    reportRetentionEvent('toolbox_require_login_fishingIndex', '工具箱功能需登录:钓鱼指数')
  }
  if ((await requireSignIn({ quiet: true })) && toolbox.life.open) {
    await push(fishingIndexPage, placeOf(toolbox))
  }
}
