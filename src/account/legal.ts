import { settings } from '../platform/settings'
import { openWebView } from '../web/pages'

export const openUserAgreement = () => openWebView('用户协议', `${settings.webHost}/xieyi.html`)

export const openPrivacyPolicy = () => openWebView('隐私政策', `${settings.webHost}/map_privacy.html`)
