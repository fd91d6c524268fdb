/*
 * Opens toasts, dialogs and sheets from triggers. Dialogs are functions whose answer is awaited
 * and then shown in a toast, while sheets are components that are visible or not by the state of
 * `PopupSamples`. That state names one sheet at most, so two are never open together.
 */
import { Camera } from 'lucide-react'
import { useState } from 'react'
import { BottomSheet } from '../../common/popups/BottomSheet'
import { askQuestion, askText, showActionSheet, showInfo } from '../../common/popups/dialogs'
import {
  dismissTopNotification,
  showLoadingOverlay,
  showToast,
  showTopNotification,
} from '../../common/popups/toast'
import { ValueSliderSheet } from '../../common/popups/ValueSliderSheet'
import { FishSearchSheet } from '../../fish/FishSearchSheet'
import { Sample, Trigger } from './Sample'

/**
 * Ends after 2.5 seconds what has no button here to end it. It takes the function that closes,
 * such as the one that `showLoadingOverlay` returns.
 */
const briefly = (close: () => void) => setTimeout(close, 2500)

/**
 * Each entry acts by its own `onPressed`, so nothing is awaited here, unlike in the two questions
 * below.
 */
const chooseSource = () =>
  showActionSheet(
    [
      { label: '拍照', onPressed: () => showToast('拍照') },
      { label: '从相册选择', onPressed: () => showToast('相册') },
      { label: '删除', onPressed: () => showToast('删除'), isDestructive: true },
    ],
    { title: '更换头像', message: '请选择图片来源' },
  )

const askForRemoval = async () => {
  const yes = await askQuestion({ title: '删除确认', content: '确定要删除这条记录吗？', destructive: true })
  showToast(yes ? '确定' : '取消')
}

const askForName = async () => {
  const name = await askText({ title: '新建相册', hintText: '输入名称', confirm: '创建', maxLength: 12 })
  // Only a missing name counts as cancelled. With `||` an empty one would too.
  showToast(name ?? '取消')
}

/**
 * The notification gives no function of its own to close it here; `dismissTopNotification` is
 * handed on uncalled, for the timer to call.
 */
function explainPermission() {
  showTopNotification(<Camera />, '需要使用相机权限，请在弹窗中选择允许', { colour: '#4caf50' })
  briefly(dismissTopNotification)
}

export function PopupSamples() {
  // Missing while no sheet is open. A new sheet needs its own word here, a trigger that sets it
  // and a comparison in its `visible`.
  const [sheet, setSheet] = useState<'plain' | 'length' | 'weight' | 'fish'>()
  const close = () => setSheet(undefined)
  // For both sliders, which hand over their unit with the value: 12 and 厘米 become 12厘米.
  const confirmed = (value: number, unit: string) => showToast(`${value}${unit}`)
  // The sheets stay rendered and only `visible` changes. The sliders also show unusual starts:
  // 36.6 lies between steps of 1, and 60 lies above the maximum of 50.
  return (
    <>
      <Sample name="toast">
        <Trigger label="提示" run={() => showToast('已收藏')} />
        <Trigger label="等待" run={() => briefly(showLoadingOverlay('识别中...'))} />
        <Trigger label="权限说明" run={explainPermission} />
      </Sample>
      <Sample name="dialogs">
        <Trigger label="操作菜单" run={chooseSource} />
        <Trigger label="确认" run={askForRemoval} />
        <Trigger label="输入" run={askForName} />
        <Trigger label="说明" run={() => showInfo('潮差', '相邻高潮与低潮的水位之差。')} />
      </Sample>
      <Sample name="BottomSheet, ValueSliderSheet, FishSearchSheet">
        <Trigger label="底部面板" run={() => setSheet('plain')} />
        <Trigger label="长度" run={() => setSheet('length')} />
        <Trigger label="重量" run={() => setSheet('weight')} />
        <Trigger label="鱼种" run={() => setSheet('fish')} />
      </Sample>
      <FishSearchSheet
        visible={sheet === 'fish'}
        onClose={close}
        onChoose={({ fishName }) => showToast(fishName)}
      />
      <BottomSheet visible={sheet === 'plain'} onClose={close} title="图层">
        面板的内容
      </BottomSheet>
      <ValueSliderSheet
        visible={sheet === 'length'}
        onClose={close}
        title="长度"
        unit="厘米"
        maximum={120}
        initialValue={36.6}
        step={1}
        onConfirm={confirmed}
      />
      <ValueSliderSheet
        visible={sheet === 'weight'}
        onClose={close}
        title="重量"
        unit="斤"
        maximum={50}
        initialValue={60}
        step={0.1}
        onConfirm={confirmed}
      />
    </>
  )
}
