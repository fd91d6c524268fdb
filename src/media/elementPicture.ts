/** An element of the page as a PNG, once all its fonts and pictures are there. */
export async function elementPicture(element: HTMLElement, pixelRatio = 3): Promise<Blob> {
  const { domToBlob } = await import('modern-screenshot')
  await document.fonts.ready
  await Promise.all([...element.querySelectorAll('img')].map(image => image.decode()))
  return domToBlob(element, { scale: pixelRatio, type: 'image/png', style: { position: 'static' } })
}
