/*
 * Holds what the phone allows a recording, as last read, and leads the user to grant the rest. The
 * rights are read once on creation and again, quietly, whenever the app comes to the front, which
 * is how changes made in the system's settings reach the page. A request for a right ends in such
 * a reading too, or sends the user to the app's settings and leaves the reading to the return.
 */
import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { requestPermissionWithNotice } from '../../common/popups/permissionNotice'
import { showToast } from '../../common/popups/toast'
import { onAppState } from '../../platform/appState'
import { openBatterySettings } from '../../platform/batteryPolicy'
import { openAppPermissionSettings, openLocationSettings } from '../../platform/outsideApps'
import { isUsable, permissionStatus } from '../../platform/permissions'
import { type RecordingRights, recordingRights } from './recordingPermissions'

type Asked = 'exactLocation' | 'backgroundLocation' | 'notifications'

export class RecordingPermissionGuideModel {
  /** Missing until they are read. */
  rights?: RecordingRights = undefined
  readonly checking = new OneAtATime()
  private readonly asked = new Set<Asked>()

  constructor(private readonly life: PageLife) {
    makeModel<this, 'asked'>(this, { asked: false, rights: observableRef })
    void this.check()
    // The user may have been in the system's settings.
    life.onEnd(onAppState(inFront => inFront && void this.check({ quiet: true })))
  }

  check({ quiet = false } = {}) {
    return this.checking.run(async () => {
      const rights = await recordingRights()
      // The page may have closed while the rights were being read; then they are dropped and no
      // toast appears.
      if (!this.life.open) return
      runInAction(() => {
        this.rights = rights
      })
      if (!quiet && rights.location && rights.background && rights.battery) showToast('记录权限已基本就绪')
    })
  }

  /** The system asks only so often; after that its settings are the only way. */
  async grant(kind: Asked) {
    const before = await permissionStatus(kind)
    if (before === 'restricted') {
      await openLocationSettings()
      return this.check({ quiet: true })
    }
    const status = isUsable(before) ? before : await requestPermissionWithNotice(kind)
    // Worked out before the kind is noted as asked, so a first plain refusal only reads the rights
    // again, and a second one opens the settings.
    const refused = before === 'permanentlyDenied' || this.asked.has(kind)
    this.asked.add(kind)
    if (!isUsable(status) && refused) await openAppPermissionSettings()
    else await this.check({ quiet: true })
  }

  async openBattery() {
    const opened = await openBatterySettings()
    showToast(opened ? '请将电池策略设为无限制后返回' : '无法打开省电策略页面，请在应用信息中手动设置')
  }
}
