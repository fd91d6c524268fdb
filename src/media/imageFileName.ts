import { imageFormat } from '../base/imageFormat'

/** The name as it is when it says its format, else with the format that the bytes have. */
export async function imageFileName(name: string, image: Blob): Promise<string> {
  if (/\.(jpe?g|png|webp)$/i.test(name)) return name
  return `${name}.${imageFormat(await image.slice(0, 12).arrayBuffer()) ?? 'jpg'}`
}
