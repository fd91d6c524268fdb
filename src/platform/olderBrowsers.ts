/**
 * What the web views of phones lack that can't get newer ones: Chromium 114 on HarmonyOS up to 4, Safari before 17.4.
 * Comes before all other scripts.
 */
AbortSignal.any ??= signals => {
  const all = new AbortController()
  for (const signal of signals) {
    if (signal.aborted) all.abort(signal.reason)
    else signal.addEventListener('abort', () => all.abort(signal.reason), { once: true, signal: all.signal })
  }
  return all.signal
}

URL.canParse ??= (address, base) => {
  try {
    return Boolean(new URL(address, base))
  } catch {
    return false
  }
}

export {}
