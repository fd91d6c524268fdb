import { compareStructural } from 'mobx'
import type { System } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { clamp } from '../../base/numbers'
import { randomId } from '../../base/randomId'
import { type LooseRecord, map, oneOf, text, wholeNumber } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import { showLoadingOverlay, showToast } from '../../common/popups/toast'
import { baseMaps } from '../../map/BaseMaps'
import { codeScanPage } from '../../media/pages'
import { requireSignIn } from '../../navigation/requireSignIn'
import { push } from '../../navigation/stack'
import { readMapSource, tileAddress } from '../../shared/mapSource'
import { saveFisherMap, scanFisherMapCode } from './api'

export const coordinateTypes = ['gcj02', 'wgs84', 'bd09'] as const
export const highestZoom = 22

/** What an address may leave open, as the help on the form says. */
const marks = ['{x}', '{y}', '{z}', '{serverpart}']

const readCoordinateType = map(text, name => oneOf(...coordinateTypes)(name.toLowerCase()))
const readZoom = map(wholeNumber, zoom => clamp(zoom, 0, highestZoom))

/** A base map of the user's own: a new one, or one to be changed. */
export class MapSourceEditorModel {
  name = ''
  tileUrl = ''
  coordinateType: System = 'wgs84'
  zoomMin = 0
  zoomMax = 20
  readonly saving = new OneAtATime()
  private readonly draftId = randomId()
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    readonly sourceId?: string,
  ) {
    makeModel(this, { sourceId: false, leave: false })
    if (sourceId !== undefined) this.fillFromKnown(sourceId)
    const opened = this.form
    this.leave = askBeforeLeaving(life, () => !compareStructural(this.form, opened))
  }

  private get form() {
    const { name, coordinateType, zoomMin, zoomMax, tileUrl } = this
    return { name: name.trim(), coordinateType, zoomMin, zoomMax, tileUrl: tileUrl.trim() }
  }

  private fillFromKnown(sourceId: string) {
    const source = baseMaps.baseMaps.find(({ id }) => id === sourceId)
    if (source) this.fillFromJson(source)
    else showToast('未找到图源数据')
  }

  /** Takes what is readable, and leaves the rest of the form as it is. */
  private fillFromJson(source: LooseRecord) {
    this.name = text(source.name) ?? this.name
    this.tileUrl = text(source.tileUrl) ?? this.tileUrl
    this.coordinateType = readCoordinateType(source.coordinateType) ?? 'wgs84'
    const zooms = [readZoom(source.zoomMin) ?? this.zoomMin, readZoom(source.zoomMax) ?? this.zoomMax]
    this.zoomMin = Math.min(...zooms)
    this.zoomMax = Math.max(...zooms)
  }

  setName(name: string) {
    this.name = name
  }

  setTileUrl(tileUrl: string) {
    this.tileUrl = tileUrl
  }

  setCoordinateType(system: System) {
    this.coordinateType = system
  }

  /** Moves the other end of the range along when the two would cross. */
  setZoomMin(zoom: number) {
    this.zoomMin = zoom
    this.zoomMax = Math.max(zoom, this.zoomMax)
  }

  setZoomMax(zoom: number) {
    this.zoomMax = zoom
    this.zoomMin = Math.min(zoom, this.zoomMin)
  }

  /** What keeps the source from being saved, in words for the user. */
  validateMapSource(): string | undefined {
    const address = this.tileUrl.trim()
    if (this.name.trim() === '') return '请输入图源名称'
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
    const { sourceId: id, form } = this
    const source = { ...form, id, draftId: this.draftId }
    await this.saving.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      try {
        await saveFisherMap(source)
        showToast(id === undefined ? '添加成功' : '修改成功')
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
      this.fillFromJson(scanned)
      const isComplete = readMapSource({ ...scanned, id: 0 }) !== undefined
      if (isComplete && this.sourceId === undefined) return await this.saveMapSource()
      const problem = text(scanned.tileUrl) && this.validateMapSource()
      showToast(problem || '已解析二维码内容')
    } catch (error) {
      showToast(errorText(error, '二维码解析失败'))
    } finally {
      finish()
    }
  }
}
