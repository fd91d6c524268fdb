/*
 * Lets a page that is shown inside the app talk with it, whether the app holds it in a frame or in a web
 * view with a channel of its own. A page sends
 *   VelmarBridge.postMessage(JSON.stringify({ getLocation: 'start' }))
 * and gets the answer through a function of its window:
 *   window.reciveLnglat = text => { const { latitude, longitude, mapKey } = JSON.parse(text) }
 * "goBack" closes the page. Outside of the app nothing answers.
 */
;(() => {
  const answers = ['reciveSystemInfo', 'reciveAPP', 'reciveLnglat', 'reciveStorage', 'reciveToken']
  const framed = window.parent !== window
  if (!framed) {
    window.VelmarBridge ??= { postMessage() {} }
    return
  }

  // The app may be served from another origin than its pages. What is sent here holds no secret.
  const send = message => window.parent.postMessage(message, '*')
  // After a link, only the page itself knows where it is.
  send({ velmarPage: location.href })
  window.VelmarBridge = { postMessage: text => send({ velmarBridge: String(text) }) }

  window.addEventListener('message', ({ source, data }) => {
    if (source !== window.parent) return
    const { name, argument } = data?.velmarAnswer ?? {}
    if (answers.includes(name) && typeof window[name] === 'function') window[name](argument)
  })

  // On a phone, the app shows no pages of others.
  const opensHere = ({ protocol, origin }) =>
    /^(https?|javascript):$/.test(protocol) &&
    (window.name !== 'foreign pages open outside' || origin === location.origin)

  // Links to the dialler, to mail and to other apps are the app's to open.
  document.addEventListener('click', event => {
    const link = event.target instanceof Element && event.target.closest('a[href]')
    if (!link || opensHere(link)) return
    event.preventDefault()
    send({ velmarLink: link.href })
  })
})()
