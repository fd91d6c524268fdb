/*
 * Opens the app's legal and map data pages in the web view, with addresses built on the
 * deployment's web host at the time of the call.
 */
import { deployment } from '../platform/deployment'
import { openWebView } from '../web/pages'

export const openUserAgreement = () => openWebView('用户协议', `${deployment.webHost}/xieyi.html`)

export const openPrivacyPolicy = () => openWebView('隐私政策', `${deployment.webHost}/map_privacy.html`)

export const openMapData = () => openWebView('地图数据来源', `${deployment.webHost}/map-data.html`)
