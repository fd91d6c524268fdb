/*
 * Loads one station's water quality records for a chosen period and derives from them the
 * readings, statistics and change of one indicator.
 */
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { fetchWaterQualityRecordList, findWaterQualityRecordList, type StationPeriod } from './api'
import {
  indicatorChangePercent,
  indicatorReadings,
  indicatorStats,
  type Reading,
} from './indicatorStatistics'
import { firstDays } from './PeriodChips'
import type { IndicatorKey, WaterQualityHistoryRecord } from './waterQuality'

/** One indicator of a station over a week, a month or a year. */
export class IndicatorHistoryModel {
  readonly history: LoadState<WaterQualityHistoryRecord[], StationPeriod>

  constructor(
    life: PageLife,
    stationId: string,
    private readonly indicator: IndicatorKey,
  ) {
    // Starts with the week, the same constant the first chip uses, so that chip matches the
    // opening period.
    this.history = new LoadState(life, (signal, period) => fetchWaterQualityRecordList(period, signal), {
      subject: { id: stationId, days: firstDays },
      known: findWaterQualityRecordList,
    })
    // The indicator never changes, so it is not made observable. Being private, it must be named
    // as a type argument.
    makeModel<this, 'indicator'>(this, { indicator: false })
  }

  /**
   * An empty list until records are there; stats and change both build on it.
   */
  get readings(): Reading[] {
    return indicatorReadings(this.history.value ?? [], this.indicator)
  }

  get stats() {
    return indicatorStats(this.readings)
  }

  get change(): number | undefined {
    return indicatorChangePercent(this.readings)
  }
}
