/*
 * Lays out a day's tides as cards: the station, the tide nearest to now, the turning points and
 * the suggested hours. A card for which there is no data is left out, except that of the station,
 * which shows dashes instead. The parent passes the detail with dangers already applied; this code
 * only selects and formats.
 */
import { ArrowDownUp, Clock, RadioTower, Waves } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { hourOf } from '../../base/chinaTime'
import { nearestIndex } from '../../base/numbers'
import { SoftCard, Spaced } from '../../common/controls/cards'
import { formatDay } from '../../common/days'
import { dash, formatNumberOrDash } from '../../common/format'
import { runningTime } from '../../common/minuteClock'
import { trueNow } from '../../net/serverClock'
import { cm, valueIn } from '../../shared/unitFactors'
import type { TideDetail } from '../../tides/station/tideDetail'
import { Chips, Group, plainHours, Rows } from './factRows'

/** The day's tides at a station in a few rows. */
export const TideFacts = observer(({ detail }: { detail: TideDetail }) => {
  const { stationName = dash, position, turningPoints, fishingWindows, foragingWindows } = detail
  // One hour serves both groups of windows, so fishing and foraging are judged over or not by the
  // same moment.
  const hour = hourOf(runningTime())
  // Only the first six turning points become chips, in the order given. The card of suggested
  // hours needs at least one window of either sort, and each group inside checks its own list
  // again, so no title stands alone.
  return (
    <>
      <SoftCard icon={RadioTower} title="站点信息">
        <Rows
          rows={[
            ['站点', detail.isEstimated ? `${stationName}（无验潮站，潮汐为估算）` : stationName],
            ['坐标', `${formatNumberOrDash(position?.lat, 4)}, ${formatNumberOrDash(position?.lng, 4)}`],
          ]}
        />
      </SoftCard>
      <PresentTide hours={detail.hours} />
      {turningPoints.length > 0 && (
        <SoftCard icon={ArrowDownUp} title="满潮/干潮时段">
          <Chips
            texts={turningPoints
              .slice(0, 6)
              .map(({ time, height }) => `${timeText(time)} · ${inCentimetres(height)} cm`)}
          />
        </SoftCard>
      )}
      {fishingWindows.length + foragingWindows.length > 0 && (
        <SoftCard icon={Clock} title="建议时间段">
          <Spaced>
            {fishingWindows.length > 0 && (
              <Group title="垂钓">
                <Chips texts={fishingWindows.map(window => plainHours(window, hour))} />
              </Group>
            )}
            {foragingWindows.length > 0 && (
              <Group title="赶海">
                <Chips texts={foragingWindows.map(window => plainHours(window, hour))} />
              </Group>
            )}
          </Spaced>
        </SoftCard>
      )}
    </>
  )
})

function PresentTide({ hours }: Pick<TideDetail, 'hours'>) {
  // An hour without a time becomes infinity, which is infinitely far from now. It isn't filtered
  // out, because the index found here has to fit the hours list as well.
  const times = hours.map(({ time }) => time?.getTime() ?? Number.POSITIVE_INFINITY)
  const present = hours[nearestIndex(times, trueNow())]
  // An empty list has nothing at whatever index comes back. This happens when withoutToday of the
  // station's model has emptied the hours.
  if (!present) return null
  return (
    <SoftCard icon={Waves} title="当前潮位快照">
      <Rows
        rows={[
          ['时间', timeText(present.time)],
          ['潮高', `${inCentimetres(present.height)} cm`],
          ['流速', `${inCentimetres(present.speed)} cm/s`],
        ]}
      />
    </SoftCard>
  )
}

const timeText = (time?: Date) => (time ? formatDay(time, 'MM-dd HH:mm') : dash)

/**
 * Both undefined and 0 skip the conversion: undefined goes on to become a dash, and 0 needs no
 * factor. The same factor serves speeds, as metres per second turn into centimetres per second
 * alike.
 */
const inCentimetres = (metres?: number) => formatNumberOrDash(metres && valueIn(cm, metres))
