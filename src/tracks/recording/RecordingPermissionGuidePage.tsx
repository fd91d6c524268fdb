/*
 * Shows each right a recording needs as a card with its state and, where it is missing, a button
 * that asks for it. The cards draw on the rights the model last read, so they change by themselves
 * after a request or a return from the settings. Location is the only right that holds the user
 * back: without it the button that goes on is not there. The way out by cancelling is offered only
 * while no track is being recorded.
 */
import { CircleAlert, CircleCheck } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SectionHeading, SoftCard, Spaced } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { usePageLife, usePageModel } from '../../common/PageLife'
import { openAppPermissionSettings } from '../../platform/outsideApps'
import { RecordingPermissionGuideModel } from './RecordingPermissionGuideModel'
import styles from './RecordingPermissionGuidePage.module.css'
import { recording } from './recording'

/** Leads through what a phone must allow, so that a recording goes on behind a locked screen. */
export const RecordingPermissionGuidePage = observer(() => {
  const model = usePageModel(life => new RecordingPermissionGuideModel(life))
  // Closed with true to go on to the recording, and with false to give it up.
  const life = usePageLife()
  const { rights, checking } = model
  // Chooses only the words of the button that goes on. With location granted but notifications
  // refused, the button is there and offers the gradual mode; the battery policy has no say in it.
  const ready = rights?.location && rights.background && rights.notifications
  return (
    <Page title="记录权限设置">
      <p className={styles.text}>为了保证轨迹在锁屏后不断点，建议按顺序完成下列设置。</p>
      <SectionHeading title="基础必需（建议先完成）" />
      <Spaced>
        <Right
          title="前台定位权限"
          granted={rights?.location}
          text={
            rights?.locationOff
              ? '手机的定位服务已关闭，所有应用都无法定位。'
              : '用于前台地图定位与开始记录，需要精确位置。'
          }
          action={rights?.locationOff ? '去开启定位服务' : '立即授权定位'}
          onClick={() => model.grant('exactLocation')}
        />
        <Right
          title="后台定位权限（始终允许）"
          granted={rights?.background}
          text={
            rights?.location
              ? '锁屏或切后台后持续记录轨迹需要此权限。'
              : '后台定位依赖前台定位，请先授权前台定位。'
          }
          action={rights?.location ? '立即授权后台定位' : '先授权前台定位'}
          onClick={() => model.grant(rights?.location ? 'backgroundLocation' : 'exactLocation')}
        />
      </Spaced>
      <SectionHeading title="关键增强（不阻塞但强烈建议）" />
      <Spaced>
        <Right
          title="通知权限"
          granted={rights?.notifications}
          text="用于展示“正在记录轨迹”的前台通知，提升后台稳定性。"
          action="立即授权通知"
          onClick={() => model.grant('notifications')}
        />
        <Right
          title="省电策略（无限制）"
          granted={rights?.battery}
          states={['已开启', '未开启']}
          text="如果不是“无限制”，系统可能在后台中断轨迹采样。"
          action="去省电策略设置"
          onClick={model.openBattery}
        />
      </Spaced>
      <SectionHeading title="保活建议（需手动设置）" />
      <p className={styles.text}>
        请在系统中检查：自启动、允许后台活动、多任务加锁、悬浮窗。
        <br />
        不同品牌路径不同，可先进入应用信息页逐项设置。
      </p>
      <div className={styles.buttons}>
        <WideButton look="outlined" onClick={openAppPermissionSettings}>
          打开应用信息页
        </WideButton>
        <WideButton look="outlined" disabled={checking.busy} onClick={() => void model.check()}>
          {checking.busy ? '检查中...' : '我已完成，重新检查'}
        </WideButton>
        {rights?.location && (
          <WideButton onClick={() => life.close(true)}>
            {ready ? '权限已就绪，继续录制' : '进入渐进模式继续录制'}
          </WideButton>
        )}
        {!recording.session && (
          <WideButton look="outlined" onClick={() => life.close(false)}>
            取消开始录制
          </WideButton>
        )}
      </div>
    </Page>
  )
})

interface RightProps {
  title: string
  /** Missing until it is known. */
  granted?: boolean
  /**
   * Picked by `granted`: the first word for true, the second for false, and neither while it is
   * unknown.
   */
  states?: readonly [yes: string, no: string]
  text: string
  action: string
  /**
   * The result is dropped, so this may return a promise, as `model.grant` does.
   */
  onClick: () => unknown
}

/**
 * Only false counts as missing. While `granted` is undefined the card has the check icon but no
 * state word and no button, so nothing is reported as refused before the first reading is done.
 * True adds the first word; false brings the alert icon, the second word and the button.
 */
const Right = ({ title, granted, states = ['已授权', '未授权'], text, action, onClick }: RightProps) => (
  <SoftCard>
    <h3 className={`${styles.right} ${granted === false ? styles.missing : ''}`}>
      {granted === false ? <CircleAlert /> : <CircleCheck />}
      {title}
      {granted !== undefined && <span>{states[granted ? 0 : 1]}</span>}
    </h3>
    <p className={styles.text}>{text}</p>
    {granted === false && (
      <button type="button" className={styles.action} onClick={() => void onClick()}>
        {action}
      </button>
    )}
  </SoftCard>
)
