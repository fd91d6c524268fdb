/*
 * Holds the state of the form for a new or known marker and saves it. What is typed lives in a
 * FormDraft that outlasts the app, and the getters derive title, look, address and preview from
 * it. Saving waits for photos, then sends a known marker's changed fields or adds a new marker,
 * and drops the draft once the store has it. The state at opening is kept beside the draft,
 * because comparing the two tells which fields the user has touched.
 */
import { compareStructural, observableRef, runInAction } from 'mobx'
import { convertCoordinates, type Wgs84 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { uniqueMilliseconds } from '../../base/uniqueTime'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import { unsavedText } from '../../common/popups/attempt'
import { showToast } from '../../common/popups/toast'
import { addressAt } from '../../location/placeAddress'
import type { ReverseGeocodeResult } from '../../location/placeNames'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import type { FormDraft } from '../../media/FormDraft'
import { push } from '../../navigation/stack'
import { reportRetentionEvent } from '../../net/usageLog'
import { ensureDefaultFolders, filedIn } from '../../store/folderStore'
import type { Changes, NewRecord } from '../../store/SyncedList'
import { keysWithEdits } from '../../store/withEdits'
import { type MapObject, placedAt, usualFields } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { markerStylePage } from '../pages'
import { addressFields, completeAddress, markerAddress } from './markerAddress'
import type { MarkerDraft } from './markerDrafts'
import { type DrawnMarker, madeOnMap } from './markerFeature'
import {
  type MarkerDisplay,
  type MarkerStyle,
  markerDisplayOf,
  markerStyleFromJson,
  storedStyle,
} from './markerStyle'

/** What the user can change of a marker. */
interface Draft {
  title: string
  description: string
  folderId?: string
  look: MarkerStyle
  display: MarkerDisplay
}

export class MarkerEditorModel {
  /** As it was when the form was begun; missing for a new one. */
  readonly marker?: MapObject
  readonly position: Wgs84
  /**
   * The address found for the position while the form is open; stays undefined when the search
   * gives none.
   */
  private found?: ReverseGeocodeResult
  /**
   * The form's values before any edit, which saveChanges compares with.
   */
  private readonly opened: Draft
  readonly saving = new OneAtATime()
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    private readonly form: FormDraft<MarkerDraft>,
  ) {
    const { marker, position } = form.untouched
    this.marker = marker
    this.position = position
    this.opened = draftOf(form.untouched)
    // Asks only when something was changed; leaving then drops the draft.
    this.leave = askBeforeLeaving(life, () => form.isChanged, form.forget)
    // The fields set to false don't change after the constructor. The found address is replaced as
    // a whole, so watching the reference is enough.
    makeModel<this, 'opened' | 'found'>(this, {
      leave: false,
      marker: false,
      position: false,
      opened: false,
      found: observableRef,
    })
    // Saving makes them, too, and says when the phone can't keep them.
    ensureDefaultFolders().catch(() => undefined)
    // A marker that already has an address is not searched for again.
    if (!this.address) void this.findAddress()
  }

  get draft(): Draft {
    return draftOf(this.form.words)
  }

  get photos(): AttachedPhotos {
    return this.form.photos
  }

  get isMapMiddle(): boolean {
    return this.form.untouched.isMapMiddle
  }

  change(changes: Partial<Draft>) {
    // The form keeps look and display as one stored style, so they are taken out of the words and
    // joined again below.
    const { look, display, ...words } = { ...this.draft, ...changes }
    this.form.change({ ...words, style: storedStyle(look, display) })
  }

  changeDisplay(changes: Partial<MarkerDisplay>) {
    this.change({ display: { ...this.draft.display, ...changes } })
  }

  /** What is chosen there stands in the form at once, which outlives the app; without "应用图标配置" it is taken back. */
  async editLook() {
    // Kept from before the page opens. A choice there may also clear the title, and putting back
    // all the words undoes both.
    const { words } = this.form
    const isApplied = await push(markerStylePage, {
      look: this.draft.look,
      marker: this.preview,
      onChanged: this.changeLook,
    })
    if (!isApplied) this.form.change(words)
  }

  /** A new marker that only bears its kind's name gets that of the new one. */
  changeLook(look: MarkerStyle) {
    const { title, look: before } = this.draft
    // With the kind 钓点 and the title "钓点", choosing 餐馆 clears the title, and the title getter then
    // gives "餐馆". A known marker keeps its title whatever it is.
    const automatic = !this.marker && ['我的标记', before.kind.name].includes(title.trim())
    this.change({ look, ...(automatic && { title: '' }) })
  }

  /** What it is called when nothing has been typed. */
  get title(): string {
    return this.draft.title.trim() || this.draft.look.kind.name
  }

  get address(): string | undefined {
    return (this.marker && markerAddress(this.marker)) ?? this.found?.fullAddress
  }

  /** Where it will be filed. */
  get folderId(): string | undefined {
    return filedIn('marker', this.draft.folderId)
  }

  /** As it will be stored, for the map that shows it beforehand. */
  get preview(): DrawnMarker {
    const { lat, lng } = this.position
    return {
      id: this.marker?.id ?? 'new',
      centroidLat: lat,
      centroidLon: lng,
      title: this.title,
      style: this.style,
      sourceType: this.marker?.sourceType ?? 'manual',
    }
  }

  /** What the pages don't edit stays, also what another phone has changed meanwhile. */
  private get style() {
    const { style: edited } = this.form.words
    // The edited style comes last, so its keys win over those of the found address.
    if (!this.marker)
      return { longPressMapScaleFactor: madeOnMap, ...(this.found && addressFields(this.found)), ...edited }
    // Starts from the style now in the store and lays the keys edited here over it. If the marker
    // was deleted meanwhile, the copy from opening serves, so that the one added instead has a
    // full style.
    const { style } = mapObjects.findLive(this.marker.id) ?? this.marker
    return keysWithEdits(style, this.form.untouched.style, edited)
  }

  async save() {
    await this.saving.run(async () => {
      // Photos may still be on their way in, and would be missing from the marker.
      await this.photos.allRead()
      // The user may have left the form during the wait; then nothing is stored.
      if (!this.life.open) return
      try {
        await ensureDefaultFolders()
        const changed = this.marker && (await this.saveChanges(this.marker))
        // What has been deleted elsewhere meanwhile is kept as a new one.
        const stored = changed ?? (await this.add())
        // Comes after the store has accepted the marker. When that fails, the draft is still there
        // for another try.
        this.form.forget()
        this.report('success')
        // Not awaited, and a failure is ignored: the marker is stored already and the address can
        // come later.
        void completeAddress(stored).catch(() => undefined)
        showToast(this.marker ? '标记已更新' : '标记已创建')
        this.life.close(stored)
      } catch (error) {
        this.report('fail')
        showToast(unsavedText(error, '标记保存失败，请稍后重试'))
      }
    })
  }

  private add(): Promise<MapObject> {
    const { lng, lat } = this.position
    const marker: NewRecord<MapObject> = {
      ...usualFields,
      id: `marker_${uniqueMilliseconds()}`,
      objectType: 'marker',
      ...placedAt({ type: 'Point', coordinates: [lng, lat] }),
      ...this.words,
      style: this.style,
      attachments: this.photos.references,
    }
    // The handover goes with the write, so that photos waiting under the draft come to belong to
    // the marker.
    return mapObjects.add(marker, this.form.handOver)
  }

  /** Only what was changed here, so that another phone's changes of the rest hold. */
  private saveChanges({ id }: MapObject): Promise<MapObject | undefined> {
    // These are the values to store, not the raw input: a title that the user clears becomes the
    // name of the kind.
    const { title, description, folderId } = this.words
    // Photos added and taken off here are applied to the present list, not to the one from
    // opening, which may be out of date.
    const { attachments: present = [] } = mapObjects.findLive(id) ?? {}
    // Look and display are built anew at each reading, so comparing references would find them
    // changed every time.
    const changed = (key: keyof Draft) => !compareStructural(this.draft[key], this.opened[key])
    const changes: Changes<MapObject> = {
      ...(changed('title') && { title }),
      ...(changed('description') && { description }),
      ...(folderId !== this.opened.folderId && { folderId }),
      ...((changed('look') || changed('display')) && { style: this.style }),
      ...(this.photos.changed && { attachments: this.photos.changesTo(present) }),
    }
    // Gives undefined when the marker has been deleted, which makes save add it as a new one.
    return mapObjects.change(id, changes, this.form.handOver)
  }

  private get words() {
    return { title: this.title, description: this.draft.description.trim(), folderId: this.folderId }
  }

  private async findAddress() {
    // The search takes GCJ-02, while the position is kept in WGS-84.
    const found = await addressAt(convertCoordinates(this.position, 'gcj02'))
    // After the await the code is outside any MobX action, so the change needs one of its own.
    runInAction(() => {
      this.found = found
    })
  }

  /**
   * Reports the title as typed, not the kind's name that stands in for it, so an empty one counts
   * as "未命名标记".
   */
  private report(result: 'success' | 'fail') {
    const source = this.marker ? '标记编辑' : '地图长按'
    const outcome = result === 'success' ? '成功' : '失败'
    reportRetentionEvent(
      `marker_save_${result}`,
      `来源=${source}|结果=${outcome}|名称=${this.draft.title.trim() || '未命名标记'}|文件夹=${this.folderId}`,
    )
  }
}

/**
 * Reads one stored style as two parts, look and display; storedStyle joins them again when
 * something changes.
 */
const draftOf = ({ title, description, folderId, style }: MarkerDraft): Draft => ({
  title,
  description,
  folderId,
  look: markerStyleFromJson(style),
  display: markerDisplayOf(style),
})
