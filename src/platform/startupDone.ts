let end = () => {}

/**
 * Resolves when the first map stands, or has had its time. Until then it has the phone and the network to itself: what
 * nobody waits for comes afterwards.
 */
export const startupDone = new Promise<void>(resolve => {
  end = resolve
})

export const endStartup = () => end()
