let end = () => {}

/**
 * Resolves when the first map is drawn, or takes too long. What nobody waits for begins only then, so that the map has
 * the phone and the network to itself.
 */
export const startupDone = new Promise<void>(resolve => {
  end = resolve
})

export const endStartup = () => end()
