/*
 * Lists the tools of the toolbox in their groups and starts them. The tools themselves are
 * commands defined beside their subjects; here they are only arranged.
 */
import { fishEncyclopedia, fishIdentify, fishingIndex } from '../../fish/commands'
import { compass } from '../../location/commands'
import { watermarkCamera } from '../../media/commands'
import type { Command, CommandStart } from '../../navigation/command'
import { reportRetentionEvent } from '../../net/usageLog'
import { markPoint, measureArea, measureDistance } from '../../objects/commands'
import { moonPhase } from '../../tides/commands'
import { recordTrack } from '../../tracks/commands'
import { realtimeWeather, weatherCloudMap } from '../../weather/commands'

/** As the page shows them. */
export const toolGroups = [
  { title: '地图工具', tools: [recordTrack, measureDistance, measureArea, compass, markPoint] },
  {
    title: '垂钓助手',
    tools: [fishIdentify, fishEncyclopedia, fishingIndex, realtimeWeather, weatherCloudMap],
  },
  { title: '通用辅助', tools: [watermarkCamera, moonPhase] },
]

/**
 * The tap is reported first, so it counts even if the tool then asks for a login or fails. The
 * result of the run goes back to the caller.
 */
export function openTool(tool: Command, start: CommandStart) {
  reportRetentionEvent(`toolbox_click_${tool.kind}`, `工具箱点击:${tool.title}`)
  return tool.run(start)
}
