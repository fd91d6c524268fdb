/** Keeps a picture on the phone; a browser puts it among its downloads. */
export async function savePicture(picture: File) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(picture)
  link.download = picture.name
  link.click()
  // The browser has to begin with the download first.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
