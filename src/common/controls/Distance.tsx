import { observer } from 'mobx-react-lite'
import { userSettings } from '../../store/userSettings'
import { distanceText } from '../units'

/** How far away something is, in the user's unit; "--" when nobody knows. */
export const Distance = observer(({ km }: { km: unknown }) =>
  distanceText(km, userSettings.current.distanceUnit),
)
