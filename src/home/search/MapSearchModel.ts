import { observableRef } from 'mobx'
import { errorText } from '../../common/loading/LoadState'
import { Latest } from '../../common/loading/latest'
import { makeModel } from '../../common/model'
import { askQuestion } from '../../common/overlays/dialogs'
import { showToast } from '../../common/overlays/toast'
import { listOf, text } from '../../common/values'
import { currentLocation } from '../../location/currentLocation'
import type { PageLife } from '../../navigation/PageLife'
import { reportRetentionEvent } from '../../net/usageLog'
import { preference } from '../../store/preferences'
import { searchKeyword } from './api'
import { type MapSearchResult, searchTypeKey, searchTypeLabel } from './searchResult'

const typingPause = 500
const historyLength = 10
const keptHistory = preference('mapSearchHitory', listOf(text), [])

export class MapSearchModel {
  /** What the field shows; `query` is what it asks for. */
  fieldText = ''
  searching = false
  /** Missing until the server has answered. */
  results?: MapSearchResult[] = undefined
  failure?: string
  selectedType = 'all'
  private readonly latest: Latest
  private timer?: ReturnType<typeof setTimeout>

  constructor(private readonly life: PageLife) {
    this.latest = new Latest(life)
    life.onEnd(() => clearTimeout(this.timer))
    makeModel<this, 'latest' | 'life' | 'timer'>(this, {
      results: observableRef,
      latest: false,
      life: false,
      timer: false,
    })
  }

  get query(): string {
    return this.fieldText.trim()
  }

  get history(): string[] {
    return keptHistory.get()
  }

  get filteredResults(): MapSearchResult[] {
    const { results = [], selectedType } = this
    return selectedType === 'all' ? results : results.filter(result => searchTypeKey(result) === selectedType)
  }

  /** For the filter: all, then each kind in the order of their numbers, and last those without one. */
  get typeGroups(): { type: string; label: string; count: number }[] {
    const groups = new Map<string, { type: string; label: string; count: number }>()
    for (const result of this.results ?? []) {
      const type = searchTypeKey(result)
      const group = groups.get(type) ?? { type, label: searchTypeLabel(result), count: 0 }
      groups.set(type, { ...group, count: group.count + 1 })
    }
    const order = (type: string) => (type === 'unknown' ? Number.POSITIVE_INFINITY : Number(type))
    const kinds = [...groups.values()].sort((a, b) => (order(a.type) < order(b.type) ? -1 : 1))
    return [{ type: 'all', label: '全部', count: this.results?.length ?? 0 }, ...kinds]
  }

  onSearchTextChanged(fieldText: string) {
    this.fieldText = fieldText
    clearTimeout(this.timer)
    if (this.query) this.timer = setTimeout(() => this.runMapSearch(), typingPause)
    else this.empty()
  }

  runMapSearch() {
    clearTimeout(this.timer)
    this.empty()
    const { query } = this
    if (query === '') return
    if ([...query].length < 2) return showToast('最少需要两个字符')
    this.searching = true
    this.addSearchHistory(query)
    void this.latest.run(
      signal => searchKeyword(query, currentLocation.fix, signal),
      results => {
        this.searching = false
        this.results = results
        reportRetentionEvent('map_search_execute', `地图搜索:${query}|结果:${results.length}`)
      },
      error => {
        this.searching = false
        this.failure = errorText(error)
      },
    )
  }

  private empty() {
    this.latest.cancel()
    this.searching = false
    this.results = undefined
    this.failure = undefined
    this.selectedType = 'all'
  }

  selectType(type: string) {
    this.selectedType = type
  }

  openSearchHistoryEntry(entry: string) {
    this.fieldText = entry
    this.runMapSearch()
  }

  private addSearchHistory(query: string) {
    const others = this.history.filter(entry => entry !== query)
    void keptHistory.set([query, ...others].slice(0, historyLength))
  }

  removeFromHistory(removed: string) {
    void keptHistory.set(this.history.filter(entry => entry !== removed))
  }

  async clearSearchHistory() {
    if (await askQuestion({ title: '清空历史记录？', content: '清空后不可恢复' })) void keptHistory.set([])
  }

  /** Hands the result to the map, which goes there. */
  pick(result: MapSearchResult) {
    reportRetentionEvent('map_search_result_click', `搜索点击:${result.typeName || result.type}`)
    this.life.close(result)
  }
}
