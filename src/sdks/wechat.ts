import { MessageCircle } from 'lucide-react'
import { createElement } from 'react'
import { text } from '../base/readers'
import { showPhoneNotice } from './phoneNotice'
import { askStandIn, simulatedPhone } from './standIn'

/** The one handle of WeChat, for signing in and for sharing. */
export interface WeChat {
  /** Once after the agreement; false when WeChat's kit does not take the app. */
  register(): Promise<boolean>
  installed(): Promise<boolean>
  /** Asks the user in WeChat to let the app sign them in; without a code they did not. */
  authorise(): Promise<{ code?: string }>
  /** Hands a picture over for a chat that the user chooses there. */
  shareImage(image: Blob): Promise<void>
}

let registered = false

/** No kit for WeChat runs in a browser, so a simulated one stands in. */
export const wechat: WeChat = {
  async register() {
    registered = true
    return true
  },
  installed: async () => registered && simulatedPhone.get().wechat !== undefined,
  async authorise() {
    if (!registered) throw new Error('微信SDK未初始化')
    const { code } = await askStandIn('wechat', { account: simulatedPhone.get().wechat })
    return { code: text(code) }
  },
  async shareImage() {
    if (!registered) throw new Error('微信SDK未初始化')
    const icon = createElement(MessageCircle)
    showPhoneNotice({ title: '微信', body: '文件传输助手收到一张图片', icon, colour: '#07c160' })
  },
}
