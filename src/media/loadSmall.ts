import { absoluteImageUrl, imageUrl500 } from '../common/imageUrl'
import { fetchByBrowser } from '../platform/phoneNetwork'

/** Gets a photo in the size that forms and lists show, which the browser then keeps for times without a network. */
export const loadSmall = async (address: string): Promise<void> => {
  const answer = await fetchByBrowser(imageUrl500(absoluteImageUrl(address)), { mode: 'no-cors' })
  // Else the browser may end what nobody reads.
  await answer.arrayBuffer()
}
