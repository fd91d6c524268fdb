import { EyeOff, MapPin } from 'lucide-react'

/** Before the name of a catch's place. `isShown` is missing where nobody says so. */
export const PlaceSign = ({ isShown = true }: { isShown?: boolean }) =>
  isShown ? <MapPin /> : <EyeOff aria-label="别人看不到" />
