import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import { TypingPause } from '../../common/loading/TypingPause'
import type { PageLife } from '../../common/PageLife'
import { askQuestion } from '../../common/popups/dialogs'
import { currentLocation } from '../../location/currentLocation'
import { reportRetentionEvent } from '../../net/usageLog'
import { findMarkers } from '../../objects/findMarkers'
import type { MapObject } from '../../objects/mapObject'
import { placeKind } from '../../shared/placeKind'
import { findLastResults, searchKeyword } from './api'
import { pastSearches } from './pastSearches'
import { type MapSearchResult, otherType, searchTypeKey, searchTypeLabel } from './searchResult'

const historyLength = 10
const fewMarkers = 5
const ownType = searchTypeKey({ placeType: placeKind.marker })

export class MapSearchModel {
  /** What the field shows; `query` is what it asks for. */
  fieldText = ''
  /** Rests until there is something to ask for. */
  readonly found: LoadState<MapSearchResult[], string>
  selectedType = 'all'
  private readonly pause: TypingPause

  constructor(private readonly life: PageLife) {
    this.found = new LoadState(life, findPlaces, { subject: undefined, known: findLastResults })
    this.pause = new TypingPause(life)
    makeModel(this)
  }

  get query(): string {
    return this.fieldText.trim()
  }

  /** The server isn't asked for a single letter. */
  get isTooShort(): boolean {
    return [...this.query].length === 1
  }

  get history(): string[] {
    return pastSearches.get()
  }

  /** The user's own, found on the phone with each letter that is typed, also without a network. */
  get ownMarkers(): MapObject[] {
    return findMarkers(this.query)
  }

  /** Only the first few, so that the server's places follow soon, unless the filter asks for markers. */
  get shownMarkers(): MapObject[] {
    const { selectedType, ownMarkers } = this
    if (selectedType === ownType) return ownMarkers
    return selectedType === 'all' ? ownMarkers.slice(0, fewMarkers) : []
  }

  get filteredResults(): MapSearchResult[] {
    const { selectedType } = this
    const results = this.found.value ?? []
    return selectedType === 'all' ? results : results.filter(result => searchTypeKey(result) === selectedType)
  }

  /** For the filter: all, then each kind in the order of their numbers, and last those without one. */
  get typeGroups(): { type: string; label: string; count?: number }[] {
    const groups = new Map<string, { type: string; label: string; count: number }>()
    const own = this.ownMarkers.length
    if (own > 0) groups.set(ownType, { type: ownType, label: '标记', count: own })
    for (const result of this.found.value ?? []) {
      const type = searchTypeKey(result)
      const label = searchTypeLabel(result)
      const group = groups.get(type) ?? { type, label, count: 0 }
      // Cities, piers and parks have no word in common.
      groups.set(type, { type, label: group.label === label ? label : otherType, count: group.count + 1 })
    }
    const order = (type: string) => (type === 'unknown' ? Number.POSITIVE_INFINITY : Number(type))
    const kinds = [...groups.values()].sort((a, b) => (order(a.type) < order(b.type) ? -1 : 1))
    const all = this.found.value ? own + this.found.value.length : own || undefined
    return [{ type: 'all', label: '全部', count: all }, ...kinds]
  }

  onSearchTextChanged(fieldText: string) {
    this.fieldText = fieldText
    this.pause.cancel()
    if (this.query) this.pause.before(this.runMapSearch)
    else this.empty()
  }

  runMapSearch() {
    this.pause.cancel()
    this.empty()
    const { query } = this
    if (query === '') return
    if (this.isTooShort) return
    this.addSearchHistory(query)
    void this.found.turnTo(query)
  }

  private empty() {
    void this.found.turnTo(undefined)
    this.selectedType = 'all'
  }

  selectType(type: string) {
    this.selectedType = type
  }

  showAllMarkers() {
    this.selectType(ownType)
  }

  openSearchHistoryEntry(entry: string) {
    this.fieldText = entry
    this.runMapSearch()
  }

  private addSearchHistory(query: string) {
    const others = this.history.filter(entry => entry !== query)
    void pastSearches.set([query, ...others].slice(0, historyLength))
  }

  removeFromHistory(removed: string) {
    void pastSearches.set(this.history.filter(entry => entry !== removed))
  }

  async clearSearchHistory() {
    if (await askQuestion({ title: '清空历史记录？', content: '清空后不可恢复' })) void pastSearches.set([])
  }

  /** Hands the result to the map, which goes there. */
  pick(result: MapSearchResult) {
    reportRetentionEvent('map_search_result_click', `搜索点击:${result.typeName || result.placeType}`)
    this.life.close(result)
  }
}

async function findPlaces(signal: AbortSignal, query: string): Promise<MapSearchResult[]> {
  const results = await searchKeyword(query, currentLocation.fix, signal)
  reportRetentionEvent('map_search_execute', `地图搜索:${query}|结果:${results.length}`)
  return results
}
