/*
 * Sets by checkboxes what the simulated phone has: a SIM card, WeChat, and photos with the right
 * to see them. Each change is written to `simulatedPhone`, and as the component observes it, the
 * boxes follow.
 */
import { Checkbox } from 'antd-mobile'
import { observer } from 'mobx-react-lite'
import { simulatedPhone } from '../../sdks/standIn'
import { Sample } from './Sample'

/** What the phone has that a browser plays, so that every way to sign in can be seen. */
export const SimulatedPhone = observer(() => {
  const phone = simulatedPhone.get()
  // Each change copies the rest of the phone. The last two boxes share the one field `photos`, so
  // they exclude each other: clearing 相册权限 while it is `none` makes it `denied`, and 有照片 is ticked
  // again.
  return (
    <Sample name="simulatedPhone">
      <Checkbox
        checked={phone.number !== undefined}
        onChange={has => simulatedPhone.set({ ...phone, number: has ? '13800000002' : undefined })}
      >
        SIM 卡
      </Checkbox>
      <Checkbox
        checked={phone.wechat !== undefined}
        onChange={has => simulatedPhone.set({ ...phone, wechat: has ? '阿海' : undefined })}
      >
        微信
      </Checkbox>
      <Checkbox
        checked={phone.photos !== 'denied'}
        onChange={may => simulatedPhone.set({ ...phone, photos: may ? undefined : 'denied' })}
      >
        相册权限
      </Checkbox>
      <Checkbox
        checked={phone.photos !== 'none'}
        onChange={has => simulatedPhone.set({ ...phone, photos: has ? undefined : 'none' })}
      >
        有照片
      </Checkbox>
    </Sample>
  )
})
