import { listOf, map, orElse, type Reader, record, textOrEmpty, wholeNumber } from '../../base/readers'
import { placeKind } from '../../shared/placeKind'

/** A kind of things on the map that the user can switch; the server groups them. */
export interface LayerCategory {
  id: number
  name: string
  description: string
  /** Address of a picture; may be empty. */
  icon: string
  /** Whether it is shown until the user decides. */
  show: boolean
  children: LayerCategory[]
}

const readCategory: Reader<LayerCategory> = map(
  record({
    id: wholeNumber,
    name: textOrEmpty,
    des: textOrEmpty,
    icon: textOrEmpty,
    show: orElse(wholeNumber, 0),
    subList: orElse((value: unknown) => listOf(readCategory)(value), []),
  }),
  ({ des, show, subList, ...category }) => ({
    ...category,
    description: des,
    show: show === 1,
    children: subList,
  }),
)

export const readLayerCategories = map(listOf(readCategory), withoutMarkers)

/** The user's own markers are always there, though the server lists them. */
function withoutMarkers(categories: LayerCategory[]): LayerCategory[] {
  return categories.flatMap(category => {
    const children = withoutMarkers(category.children)
    const emptied = category.children.length > 0 && children.length === 0
    return category.id === placeKind.marker || emptied ? [] : [{ ...category, children }]
  })
}

/** Only these draw something; a group stands for what it holds. */
export const leavesOf = (categories: readonly LayerCategory[]): LayerCategory[] =>
  categories.flatMap(category => (category.children.length > 0 ? leavesOf(category.children) : [category]))

export const watersLayer = 1
const fishingPlacesLayer = 2
export const riversLayer = 6
export const lakesLayer = 7
/** Every other category is a type of points that the server is asked for. */
export const notPointTypes = [watersLayer, fishingPlacesLayer, riversLayer, lakesLayer]
