import { observer } from 'mobx-react-lite'
import { userSettings } from '../../store/userSettings'
import { distanceText } from '../units'

/** How far away something is, in the user's unit; "--" when nobody knows. */
export const Distance = observer(({ metres }: { metres?: number }) =>
  distanceText(metres, userSettings.current.distanceUnit),
)
