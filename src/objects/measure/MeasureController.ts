import { observableRef, reaction } from 'mobx'
import { convertCoordinates, type Position, type Wgs84 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { randomId } from '../../base/randomId'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay, MapWork } from '../../map/mapOverlay'
import { push } from '../../navigation/stack'
import { tick } from '../../platform/haptics'
import { logWarning } from '../../platform/log'
import { haversineMeters } from '../../shared/distance'
import { hasSignedOut } from '../../store/recordOwner'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { measurePropertiesPage } from '../pages'
import { usualStyle } from './measureDefaults'
import { runningLayers } from './measureLayers'
import {
  type Figures,
  fewestPoints,
  figuresOf,
  isSamePlace,
  type MeasureKind,
  snapRadiusMeters,
} from './measureMath'
import { type MeasureStyle, measurementOf, withoutReturn } from './measureRecord'
import { runningFeatures } from './runningFeatures'
import { type UnsavedDrawing, unsavedDrawings } from './unsavedDrawing'

/** Milliseconds between two previews while the map moves: enough to look smooth, and the map stays quick. */
const previewInterval = 33

/** Pixels that stay free around a drawing: below it stands the panel. */
const aroundDrawing = { top: 50, right: 50, bottom: 250, left: 50 }

/** The measurement that the user is drawing. */
export class MeasureController implements MapOverlay {
  /** Missing while nothing is measured. */
  kind?: MeasureKind
  /** An area that has been closed ends with its first point. */
  points: readonly Wgs84[] = []
  /** The saved measurement that is drawn anew. */
  edited?: MapObject
  style: MeasureStyle = usualStyle('distance')
  /** The middle of the map, if that has moved since the latest point was set. */
  private cross?: Wgs84
  private crossAtPoint?: Wgs84
  private cleared: readonly Wgs84[] = []
  /** Under which the phone keeps it until it is saved or given up. */
  private drawingId = ''

  constructor(private readonly home: HomeMap) {
    makeModel<this, 'home' | 'cross' | 'crossAtPoint' | 'cleared'>(this, {
      home: false,
      points: observableRef,
      edited: observableRef,
      style: observableRef,
      cross: observableRef,
      crossAtPoint: false,
      cleared: observableRef,
    })
    home.life.onEnd(
      reaction(
        () => this.unsaved,
        (unsaved, before) => {
          const kept = unsaved ? unsavedDrawings.put(unsaved) : unsavedDrawings.remove(before!.id)
          kept.catch(error => logWarning('未能保存草稿', error))
        },
      ),
    )
    // The drawing waits among the things of the user who has left.
    home.life.onEnd(reaction(hasSignedOut, isGuest => isGuest && this.end()))
    home.map.draw('measure-source', 'wgs84', () => runningFeatures(this))
    home.life.onEnd(
      reaction(
        () => this.kind && home.map.camera.center,
        center => center && this.follow(center),
        { delay: previewInterval },
      ),
    )
  }

  get layers(): readonly MapLayer[] {
    return this.kind ? runningLayers : []
  }

  get work(): MapWork | undefined {
    if (!this.kind) return undefined
    return { mode: 'measuring', tapped: ({ position }) => this.add(position), leave: this.leave }
  }

  /** Each place that the user has set, once. */
  get corners(): readonly Wgs84[] {
    return this.kind === 'area' ? withoutReturn(this.points) : this.points
  }

  get closed(): boolean {
    return this.corners !== this.points
  }

  /** Where a point at the cross would stand: the dashed line leads there. */
  get next(): Wgs84 | undefined {
    if (!this.cross || this.closed || this.points.length === 0) return undefined
    return this.snapped(this.cross)
  }

  /** A point at the cross would close the area. */
  get closing(): boolean {
    return this.kind === 'area' && this.next !== undefined && this.next === this.points[0]
  }

  /** Of what is drawn; looking around changes nothing. */
  get figures(): Figures {
    return figuresOf(this.kind ?? 'distance', this.corners)
  }

  /** Metres from the last corner to the cross. */
  get nextLength(): number | undefined {
    const last = this.corners.at(-1)
    return last && this.next && haversineMeters(last, this.next)
  }

  get canUndo(): boolean {
    return this.points.length > 0 || this.cleared.length > 0
  }

  get canSave(): boolean {
    return this.kind !== undefined && this.corners.length >= fewestPoints[this.kind]
  }

  /** Asks first when that would lose what has been drawn. */
  async start(kind: MeasureKind) {
    if (this.home.mode === 'history') return showToast('历史影像播放中，暂不支持测量')
    if (this.kind !== kind && (await this.mayEnd())) this.begin(kind, usualStyle(kind))
  }

  edit(object: MapObject) {
    if (this.home.mode === 'history') return showToast('历史影像播放中，暂不支持编辑测量')
    const saved = measurementOf(object)
    if (!saved) return
    this.begin(saved.kind, saved.style)
    this.edited = object
    this.draw(saved.kind === 'area' ? [...saved.points, saved.points[0]!] : saved.points)
  }

  /** With what was drawn when the system ended the app. */
  goOn({ id, kind, points, editedId = '' }: UnsavedDrawing) {
    const edited = mapObjects.findLive(editedId)
    this.begin(kind, (edited && measurementOf(edited)?.style) ?? usualStyle(kind))
    this.drawingId = id
    this.edited = edited
    this.home.map.fit(points, { inset: aroundDrawing, maxZoom: 18, duration: 0 })
    this.draw(points)
  }

  /** A further point opens an area that has been closed. */
  add(position: Position) {
    const { corners } = this
    const point = this.snapped(convertCoordinates(position, 'wgs84'))
    const last = this.points.at(-1)
    if (last && isSamePlace(last, point)) return
    tick()
    this.draw([...corners, point])
  }

  addAtCross() {
    this.add(this.home.map.camera.center)
  }

  /** Also brings back what has just been cleared. */
  undo() {
    this.draw(this.points.length > 0 ? this.points.slice(0, -1) : this.cleared)
  }

  clear() {
    const { points } = this
    this.draw([])
    this.cleared = points
  }

  async save() {
    const { kind, corners, edited } = this
    if (!kind) return
    const drawn = { kind, points: corners, zoom: this.home.map.camera.zoom }
    if (await push(measurePropertiesPage, { measurement: edited, drawn })) this.end()
  }

  async leave() {
    if (await this.mayEnd()) this.end()
  }

  private async mayEnd(): Promise<boolean> {
    if (!this.unsaved) return true
    return askQuestion({
      title: '退出测量',
      content: '已画的点还没有保存，退出后无法找回。',
      confirm: '退出',
      cancel: '继续测量',
      destructive: true,
    })
  }

  /** What leaving would lose. A single point is soon set again. */
  private get unsaved(): UnsavedDrawing | undefined {
    const { kind, points, corners, edited } = this
    const saved = edited && measurementOf(edited)?.points
    const asSaved =
      saved?.length === corners.length && saved.every((point, index) => point === corners[index])
    if (!kind || corners.length < 2 || asSaved) return undefined
    return { id: this.drawingId, kind, points: [...points], editedId: edited?.id }
  }

  private begin(kind: MeasureKind, style: MeasureStyle) {
    this.end()
    this.drawingId = randomId()
    this.kind = kind
    this.style = style
  }

  private end() {
    this.kind = undefined
    this.edited = undefined
    this.draw([])
  }

  private draw(points: readonly Wgs84[]) {
    this.points = points
    this.cleared = []
    this.cross = undefined
    this.crossAtPoint = convertCoordinates(this.home.map.camera.center, 'wgs84')
  }

  private follow(center: Position) {
    const cross = convertCoordinates(center, 'wgs84')
    this.cross = this.crossAtPoint && isSamePlace(cross, this.crossAtPoint) ? undefined : cross
  }

  /** Near its first point an area closes. */
  private snapped(point: Wgs84): Wgs84 {
    const { kind, corners, home } = this
    const [first] = corners
    if (kind !== 'area' || !first || corners.length < fewestPoints.area) return point
    const near = haversineMeters(point, first) <= snapRadiusMeters(point.lat, home.map.camera.zoom)
    return near ? first : point
  }
}
