/*
 * Puts the groups of samples below one another on a single page. It hands nothing to them, so a
 * group can be moved or taken out without touching the others, and a new one appears only once it
 * is listed here.
 */
import { Page } from '../../common/controls/Page'
import { BrandSamples } from './BrandSamples'
import { CardSamples } from './CardSamples'
import { ContentSamples } from './ContentSamples'
import { CurveSamples } from './CurveSamples'
import { DrawingSamples } from './DrawingSamples'
import { InputSamples } from './InputSamples'
import { MapSamples } from './MapSamples'
import { PlaceSamples } from './PlaceSamples'
import { PopupSamples } from './PopupSamples'
import { ScaleSamples } from './ScaleSamples'
import { SimulatedPhone } from './SimulatedPhone'
import { TrackSamples } from './TrackSamples'

/** Every shared control in every state, for whoever changes one. Reached by its path only. */
export function WorkshopPage() {
  // The simulated phone comes first; the others follow in the order in which they are read.
  return (
    <Page title="控件工坊">
      <SimulatedPhone />
      <ScaleSamples />
      <BrandSamples />
      <PopupSamples />
      <InputSamples />
      <CardSamples />
      <ContentSamples />
      <DrawingSamples />
      <CurveSamples />
      <MapSamples />
      <PlaceSamples />
      <TrackSamples />
    </Page>
  )
}
