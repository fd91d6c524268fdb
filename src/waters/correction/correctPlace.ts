import { push } from '../../navigation/stack'
import { placeFeedbackPage } from '../pages'
import type { MapPlace } from '../place'

/**
 * Asks the user what is wrong with a place; true when he has told. `layerType` is what the server says of the
 * place, if it does.
 */
export async function correctPlace(
  { id, placeType, name }: Pick<MapPlace, 'id' | 'placeType' | 'name'>,
  layerType = 0,
): Promise<boolean> {
  const place = { id, name, layerType: layerType > 0 ? layerType : placeType }
  return (await push(placeFeedbackPage, { place })) ?? false
}
