const { userAgent = '', maxTouchPoints = 0 } = globalThis.navigator ?? {}

/** Also of iPads, which call themselves Macs. */
export const isIPhone = /iPhone|iPad/.test(userAgent) || (/Macintosh/.test(userAgent) && maxTouchPoints > 1)

/** The browser is a part of another app, such as WeChat: there downloads get lost. */
export const isInOtherApp = /MicroMessenger|\bQQ\/|Weibo|Alipay|DingTalk|aweme|; wv\)/i.test(userAgent)
