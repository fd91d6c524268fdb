import type { System } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { clamp } from '../../base/numbers'
import {
  type LooseRecord,
  map,
  oneOf,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import { showLoadingOverlay, showToast } from '../../common/popups/toast'
import { baseMaps } from '../../map/BaseMaps'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { codeScanPage } from '../../media/pages'
import { requireSignIn } from '../../navigation/requireSignIn'
import { push } from '../../navigation/stack'
import { readMapSource, tileAddress } from '../../shared/mapSource'
import { RecordList } from '../../store/RecordList'
import { saveFisherMap, scanFisherMapCode } from './api'

export const coordinateTypes = ['gcj02', 'wgs84', 'bd09'] as const
export const highestZoom = 22

/** What an address may leave open, as the help on the form says. */
const marks = ['{x}', '{y}', '{z}', '{serverpart}']

const readCoordinateType = map(text, name => oneOf(...coordinateTypes)(name.toLowerCase()))
const readZoom = map(wholeNumber, zoom => clamp(zoom, 0, highestZoom))

const fields = {
  /** Of the source; a new one has none yet. */
  id: text,
  name: textOrEmpty,
  tileUrl: textOrEmpty,
  coordinateType: orElse<System>(oneOf(...coordinateTypes), 'wgs84'),
  zoomMin: orElse(wholeNumber, 0),
  zoomMax: orElse(wholeNumber, 20),
}
export type SourceForm = RecordOf<typeof fields>

const drafts = new RecordList<SourceForm>('map_source_forms', {
  read: record({ ...draftFields, ...fields }),
})
const newId = 'new'

/** For a base map of the user's own: a new one, or one to be changed. */
export function openSourceForm(sourceId = newId) {
  const empty = record(fields)({ id: sourceId })!
  const source = baseMaps.baseMaps.find(({ id }) => id === sourceId)
  if (!source && sourceId !== newId) showToast('未找到图源数据')
  return FormDraft.open(drafts, { ...empty, ...(source && readableIn(source, empty)) })
}

/** What can be read; the rest stays as it is in the form. */
function readableIn(source: LooseRecord, { name, tileUrl, zoomMin, zoomMax }: SourceForm) {
  const zooms = [readZoom(source.zoomMin) ?? zoomMin, readZoom(source.zoomMax) ?? zoomMax]
  return {
    name: text(source.name) ?? name,
    tileUrl: text(source.tileUrl) ?? tileUrl,
    coordinateType: readCoordinateType(source.coordinateType) ?? 'wgs84',
    zoomMin: Math.min(...zooms),
    zoomMax: Math.max(...zooms),
  }
}

export class MapSourceEditorModel {
  readonly saving = new OneAtATime()
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    private readonly draft: FormDraft<SourceForm>,
  ) {
    this.leave = askBeforeLeaving(life, () => draft.isChanged, draft.forget)
    makeModel<this, 'draft'>(this, { draft: false, leave: false })
  }

  get form(): SourceForm {
    return this.draft.words
  }

  get isNew(): boolean {
    return this.form.id === newId
  }

  change(changes: Partial<SourceForm>) {
    this.draft.change(changes)
  }

  /** Moves the other end of the range along when the two would cross. */
  setZoomMin(zoomMin: number) {
    this.change({ zoomMin, zoomMax: Math.max(zoomMin, this.form.zoomMax) })
  }

  setZoomMax(zoomMax: number) {
    this.change({ zoomMax, zoomMin: Math.min(zoomMax, this.form.zoomMin) })
  }

  /** What keeps the source from being saved, in words for the user. */
  validateMapSource(): string | undefined {
    const { name, tileUrl } = this.form
    const address = tileUrl.trim()
    if (name.trim() === '') return '请输入图源名称'
    if (address === '') return '请输入瓦片地址'
    if (!['{x}', '{y}', '{z}'].every(part => address.includes(part))) return '瓦片地址需包含 {x}、{y}、{z}'
    const unknownMark = address.match(/\{.*?\}/g)?.find(mark => !marks.includes(mark))
    if (unknownMark) return `无法识别 ${unknownMark}，只能用 ${marks.join('、')}`
    if (!/^https?:/i.test(address)) return '瓦片地址需以 http 或 https 开头'
    return tileAddress(address) ? undefined : '瓦片地址格式不正确'
  }

  async saveMapSource() {
    const problem = this.validateMapSource()
    if (problem) return showToast(problem)
    const { isNew, draft } = this
    const { id, name, tileUrl, coordinateType, zoomMin, zoomMax } = this.form
    const source = {
      id: isNew ? undefined : id,
      draftId: draft.draftId,
      name: name.trim(),
      tileUrl: tileUrl.trim(),
      coordinateType,
      zoomMin,
      zoomMax,
    }
    await this.saving.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      try {
        await saveFisherMap(source)
        showToast(isNew ? '添加成功' : '修改成功')
        draft.forget()
        this.life.close()
      } catch (error) {
        showToast(errorText(error, '保存失败'))
      }
    })
  }

  /**
   * Reads the QR code by which another map app shares a map, and saves a new map at once if nothing is missing. Into one
   * that is being changed it only writes what the user may then save.
   */
  async scan() {
    const code = await push(codeScanPage, { formats: ['QRCode'] })
    if (!code || !this.life.open) return
    const finish = showLoadingOverlay('解析二维码...')
    try {
      const scanned = await scanFisherMapCode(code)
      if (!this.life.open) return
      this.change(readableIn(scanned, this.form))
      const isComplete = readMapSource({ ...scanned, id: 0 }) !== undefined
      if (isComplete && this.isNew) return await this.saveMapSource()
      const problem = text(scanned.tileUrl) && this.validateMapSource()
      showToast(problem || '已解析二维码内容')
    } catch (error) {
      showToast(errorText(error, '二维码解析失败'))
    } finally {
      finish()
    }
  }
}
