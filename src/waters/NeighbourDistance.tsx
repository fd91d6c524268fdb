import { Distance } from '../common/controls/Distance'

interface Props {
  /** Metres; missing when nobody knows where the user is. */
  fromUser?: number
  /** Those from the place on whose page the neighbour stands. */
  distance?: number
}

/** How far a neighbour is, and from where that is measured. */
export const NeighbourDistance = ({ fromUser, distance }: Props) => (
  <>
    {fromUser === undefined ? '距此' : '距您'} <Distance metres={fromUser ?? distance} />
  </>
)
