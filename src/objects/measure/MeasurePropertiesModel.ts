/*
 * Holds the draft of a measurement's name, folder and style while its page is open, then stores
 * it. The subject decides how: a drawing alone becomes a new object, a measurement alone gets new
 * properties, and both together give the saved measurement a new shape. The constructor fixes the
 * opened state, edits replace the draft, and saving an existing measurement writes the differences
 * between them. The page then closes with the stored object, which lets the controller that pushed
 * it end its drawing.
 */
import { compareStructural, observableRef } from 'mobx'
import type { Wgs84 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { uniqueMilliseconds } from '../../base/uniqueTime'
import { formatDate } from '../../common/format'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import { unsavedText } from '../../common/popups/attempt'
import { showToast } from '../../common/popups/toast'
import { trueNow } from '../../net/serverClock'
import { reportRetentionEvent } from '../../net/usageLog'
import { ensureDefaultFolders, filedIn } from '../../store/folderStore'
import type { Changes } from '../../store/SyncedList'
import { keysWithEdits } from '../../store/withEdits'
import { type MapObject, usualFields } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import type { MeasurePropertiesProps } from '../pages'
import { rememberStyle, usualStyle } from './measureDefaults'
import { type Figures, figuresOf, type MeasureKind } from './measureMath'
import {
  kindNames,
  type MeasureStyle,
  measurementOf,
  objectTypes,
  storedShape,
  toolNames,
} from './measureRecord'

/** What the user can change of a measurement, beside its shape. */
interface Draft {
  name: string
  folderId?: string
  style: MeasureStyle
}

export class MeasurePropertiesModel {
  draft: Draft
  readonly kind: MeasureKind
  private readonly points: readonly Wgs84[]
  readonly figures: Figures
  /** Milliseconds since 1970. */
  readonly createdAt: number
  /**
   * The state before any edit and before a drawing widens the zoom range; changes compares the
   * draft with it.
   */
  private readonly opened: Draft
  readonly saving = new OneAtATime()
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    readonly subject: MeasurePropertiesProps,
  ) {
    const { measurement, drawn } = subject
    const saved = measurement && measurementOf(measurement)
    // A fresh drawing takes precedence over the saved shape, here and for the points below.
    this.kind = drawn?.kind ?? saved?.kind ?? 'distance'
    this.points = drawn?.points ?? saved?.points ?? []
    // The saved figures hold only for the saved shape, so a new drawing has them worked out from
    // its points.
    this.figures = (!drawn && saved) || figuresOf(this.kind, this.points)
    this.createdAt = measurement?.createdAt ?? trueNow()
    const style = saved?.style ?? usualStyle(this.kind)
    this.opened = {
      name: saved?.name ?? `${kindNames[this.kind]}-${formatDate(new Date(trueNow()), 'HH:mm')}`,
      folderId: measurement?.folderId,
      style,
    }
    // For a drawing, the starting draft already differs from opened: drawn at zoom 16.3, the range
    // is widened to reach at least from 16 to 16.5. Comparing with untouched keeps this from
    // raising the question on leaving, while comparing with opened still gets it stored.
    const untouched = { ...this.opened, style: drawn ? seenFrom(drawn.zoom, style) : style }
    this.draft = untouched
    this.leave = askBeforeLeaving(life, () => !compareStructural(this.draft, untouched))
    makeModel<this, 'opened' | 'points'>(this, {
      leave: false,
      subject: false,
      kind: false,
      points: false,
      figures: false,
      createdAt: false,
      opened: false,
      draft: observableRef,
    })
    // Saving makes them, too, and says when the phone can't keep them.
    ensureDefaultFolders().catch(() => undefined)
  }

  /**
   * Puts a new object in place, since draft is observed by reference: writing into the old one
   * would notify nobody.
   */
  change(changes: Partial<Draft>) {
    this.draft = { ...this.draft, ...changes }
  }

  changeStyle(changes: Partial<MeasureStyle>) {
    this.change({ style: { ...this.draft.style, ...changes } })
  }

  /** Where it will be filed. */
  get folderId(): string | undefined {
    return filedIn('measure', this.draft.folderId)
  }

  /**
   * A blank name ends here, before anything is stored. If storing fails, the page stays open with
   * its draft, so the user can try again. The style is remembered only after a drawing has been
   * stored, and closing doesn't wait for that.
   */
  async save() {
    if (!this.draft.name.trim()) return showToast('请输入名称')
    await this.saving.run(async () => {
      const { measurement, drawn } = this.subject
      try {
        const stored = await this.store()
        this.report('success')
        if (drawn) void rememberStyle(this.kind, this.draft.style)
        showToast(!measurement ? '测量已保存' : drawn ? '测量已更新' : '测绘对象已更新')
        this.life.close(stored)
      } catch (error) {
        this.report('fail')
        showToast(unsavedText(error, '测量保存失败，请稍后重试'))
      }
    })
  }

  private async store(): Promise<MapObject> {
    await ensureDefaultFolders()
    const { measurement } = this.subject
    const changed = measurement && (await mapObjects.change(measurement.id, this.changes))
    // What has been deleted elsewhere meanwhile is kept as a new one.
    return changed ?? this.add()
  }

  private add(): Promise<MapObject> {
    const { kind, draft, folderId } = this
    return mapObjects.add({
      ...usualFields,
      id: `measure_record_${uniqueMilliseconds()}`,
      objectType: objectTypes[kind],
      ...storedShape(kind, this.points),
      title: draft.name.trim(),
      description: this.subject.measurement?.description ?? '',
      folderId,
      style: draft.style,
    })
  }

  /** Only what was changed here, so that another phone's changes of the rest hold. */
  private get changes(): Changes<MapObject> {
    // A condition that is false spreads nothing: if only the line width went from 3 to 5, the
    // result holds style and no title, folder or shape. The folder compared is the one filedIn
    // gives, so it can be written without the user having chosen another. The style is merged with
    // the object as it stands in the store now, which may have changed since the page opened.
    const { draft, opened, folderId, subject } = this
    const { drawn, measurement } = subject
    const restyled = !compareStructural(draft.style, opened.style)
    const stored = measurement && mapObjects.findLive(measurement.id)
    return {
      ...(draft.name !== opened.name && { title: draft.name.trim() }),
      ...(folderId !== opened.folderId && { folderId }),
      ...(restyled && { style: keysWithEdits(stored?.style ?? {}, opened.style, draft.style) }),
      ...(drawn && storedShape(drawn.kind, drawn.points)),
    }
  }

  /**
   * Counts saved drawings and failed attempts at them; a change of properties alone goes
   * unreported.
   */
  private report(result: 'success' | 'fail') {
    const { kind, draft, folderId, subject } = this
    if (!subject.drawn) return
    const outcome =
      result === 'fail' ? '失败|原因=onRecordSaved异常' : `成功|操作=${subject.measurement ? '更新' : '新建'}`
    reportRetentionEvent(
      `measure_save_${result}`,
      `类型=${toolNames[kind]}|结果=${outcome}|名称=${draft.name.trim()}|文件夹=${folderId ?? '未分组'}`,
    )
  }
}

/** A small pond must not vanish when it is saved. */
const seenFrom = (zoom: number, style: MeasureStyle): MeasureStyle => ({
  ...style,
  minDisplayZoom: Math.min(style.minDisplayZoom, Math.floor(zoom * 2) / 2),
  maxDisplayZoom: Math.max(style.maxDisplayZoom, Math.ceil(zoom * 2) / 2),
})
