/* Asks the app for the user's text size. Outside of the app the text keeps its usual one. */
window.reciveStorage = text => {
  const scale = Number(JSON.parse(text).data?.fontSizeScale)
  if (scale > 0) document.documentElement.style.setProperty('--font-scale', scale)
}
window.VelmarBridge.postMessage(JSON.stringify({ getStorageKey: 'app_config' }))
