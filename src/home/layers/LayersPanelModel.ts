/*
 * Drives the panel where the user picks base maps and data layers. It keeps little state of its
 * own: the switches write straight into the shared stores, and only the folded or open groups and
 * the running deletion live here. Custom base maps go through the editor page or a confirmed
 * deletion, and both paths end by loading the list again. The list and the data layers are
 * requested on construction, without waiting for either.
 */
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askQuestion, showActionSheet } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { baseMaps } from '../../map/BaseMaps'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import type { LayerCategory } from '../../map/dataLayers/layerCategory'
import { requireSignIn } from '../../navigation/requireSignIn'
import { push, pushRoute } from '../../navigation/stack'
import { reportRetentionEvent } from '../../net/usageLog'
import { isSystemSource, type MapSource } from '../../shared/mapSource'
import { session } from '../../store/session'
import { mapSourceEditorPage } from '../pages'
import { deleteFisherMap } from './api'
import { openSourceForm } from './MapSourceEditorModel'

/** Every change is seen on the map at once; panel and map share `baseMaps` and `dataLayers`. */
export class LayersPanelModel {
  /**
   * Holds ids, not category objects, so a group from a reloaded list still matches. Empty at
   * first: every group starts folded.
   */
  private expanded = new Set<number>()
  private readonly deleting = new OneAtATime()

  constructor(private readonly life: PageLife) {
    makeModel(this)
    void this.refreshBaseMapList()
    void dataLayers.load()
  }

  private async refreshBaseMapList() {
    // The toast is dropped once the panel is closed, since the answer may come after the user has
    // left.
    if (!(await baseMaps.refresh()) && this.life.open) showToast('刷新底图列表失败')
  }

  isExpanded({ id }: LayerCategory): boolean {
    return this.expanded.has(id)
  }

  toggleExpanded(group: LayerCategory) {
    const open = this.isExpanded(group)
    // `open` is the state before the tap, so the report names what the tap does: an open group is
    // logged as 收起.
    reportRetentionEvent('layer_manage_parent_click', `数据图层点击:${group.name}|${open ? '收起' : '展开'}`)
    if (open) this.expanded.delete(group.id)
    else this.expanded.add(group.id)
  }

  switchLayer(category: LayerCategory, shown: boolean) {
    const event = category.children.length > 0 ? 'layer_manage_parent_toggle' : 'layer_manage_sub_toggle'
    reportRetentionEvent(event, `数据图层开关:${category.name}|${shown ? '开启' : '关闭'}`)
    dataLayers.setShown(category, shown)
  }

  /** Who must sign in for them sees them then. */
  async showBanZones(shown: boolean) {
    // With no ban zones at hand, `shown` is ignored: a successful sign-in turns them on, and a
    // refused one changes nothing.
    if (dataLayers.hasBanZones) dataLayers.setShowBanZones(shown)
    else if (await requireSignIn({ quiet: true })) dataLayers.setShowBanZones(true)
  }

  async addCustomBaseMap() {
    if (!session.signedIn) {
      showToast('请先登录后再添加底图')
      await pushRoute('/login')
    }
    // Signed-in state is read again because the user may come back from the login page without
    // having signed in.
    if (session.signedIn && this.life.open) await this.editSource()
  }

  async openSourceActions(source: MapSource) {
    if (isSystemSource(source)) return showToast('系统图源不可操作')
    await showActionSheet(
      [
        { label: '编辑', onPressed: () => void this.editSource(source.id) },
        { label: '删除', isDestructive: true, onPressed: () => void this.deleteSource(source) },
      ],
      { title: source.name },
    )
  }

  private async editSource(sourceId?: string) {
    await push(mapSourceEditorPage, { form: await openSourceForm(sourceId) })
    // Also after a failure: the server may have it all the same.
    await this.refreshBaseMapList()
  }

  private async deleteSource({ id, name }: MapSource) {
    const sure = await askQuestion({
      title: '确认删除',
      content: `确定要删除地图源“${name}”吗？此操作不可恢复。`,
      confirm: '删除',
      destructive: true,
    })
    if (!sure) return
    // The question is asked before this, so an unanswered dialog does not occupy `deleting`.
    await this.deleting.run(async () => {
      try {
        await deleteFisherMap(id)
        // A refresh that answers false shows its own toast and does not throw, so it cannot turn a
        // finished deletion into the error below.
        await this.refreshBaseMapList()
        showToast('删除成功')
      } catch (error) {
        showToast(errorText(error, '删除底图失败'))
      }
    })
  }

  async restoreDefaults() {
    const sure = await askQuestion({
      title: '恢复默认设置',
      content: '确定要恢复所有图层到默认状态吗？',
      confirm: '恢复',
    })
    if (!sure) return
    baseMaps.resetDisplay()
    dataLayers.reset()
  }

  signIn() {
    // Closes the panel before the login page opens, unlike `addCustomBaseMap`, which needs the
    // panel still open to carry on afterwards.
    this.life.close()
    void pushRoute('/login')
  }
}
