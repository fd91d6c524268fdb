/** Hands a file to the system's sheet, where other apps stand. `impossible` also when the tap was too long ago for it. */
export async function shareFile(file: File): Promise<'shared' | 'closed' | 'impossible'> {
  const files = { files: [file] }
  if (!navigator.canShare?.(files)) return 'impossible'
  try {
    await navigator.share(files)
    return 'shared'
  } catch (error) {
    return error instanceof DOMException && error.name === 'AbortError' ? 'closed' : 'impossible'
  }
}
