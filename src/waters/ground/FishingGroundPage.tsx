/*
 * Draws the page of a fishing ground: a header, three tabs and the panel of the chosen tab.
 * PlacePage gets the PlaceModel from FishingGroundModel and hands the loaded details to the
 * function in its body as shown. Which panel appears depends on model.tab alone, so a tap on a
 * chip and a finished review both switch it by the same way. Reviews started from the page or from
 * the button in the reviews tab go through model.review for that reason, while calls and feedback
 * go straight to the PlaceModel.
 */
import { observer } from 'mobx-react-lite'
import { ChoiceChip } from '../../common/controls/ChoiceChip'
import { CardColumn } from '../../common/controls/cards'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { PlacePage } from '../PlacePage'
import type { MapPlace } from '../place'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { SpotCatches } from '../spot/SpotCatches'
import { showClaimDialog } from './ClaimDialog'
import { FishingGroundModel, type GroundTab } from './FishingGroundModel'
import styles from './FishingGroundPage.module.css'
import { GroundHeader } from './GroundHeader'
import { GroundInfo, GroundRules } from './GroundInfo'

/**
 * The chips appear in this order. The type rejects an unknown tab, but does not demand that every
 * GroundTab is listed, and a new one also needs its panel below.
 */
const tabs: [GroundTab, string][] = [
  ['info', '基本信息'],
  ['rules', '规则'],
  ['reviews', '钓友评价'],
]

/** A ground where people pay to fish: what it looks like, offers and costs, its rules, and what others say. */
export const FishingGroundPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new FishingGroundModel(life, place))
  // This is the PlaceModel, not the details. The name is taken from it rather than from shown,
  // whose own name may be missing. The offer to claim in PlacePage goes only once the details say
  // claimed; until they are there, it is present.
  const { ground } = model
  return (
    <PlacePage
      place={ground}
      title="钓场详情"
      onRefresh={ground.loads.refresh}
      // The bar below is full.
      without={['correct']}
      actions={<HeaderAction label="反馈" onClick={ground.correct} />}
      onReview={model.review}
      onClaim={ground.detail.value?.claimed ? undefined : showClaimDialog}
    >
      {shown => (
        <CardColumn>
          <GroundHeader ground={shown} name={ground.name} />
          <div className={styles.tabs}>
            {tabs.map(([tab, label]) => (
              <ChoiceChip key={tab} chosen={model.tab === tab} onChoose={() => model.choose(tab)}>
                {label}
              </ChoiceChip>
            ))}
          </div>
          {model.tab === 'info' && (
            <>
              <GroundInfo ground={shown} name={ground.name} onCall={ground.call} onClaim={showClaimDialog} />
              {shown.catches.length > 0 && <SpotCatches catches={shown.catches} closed={false} />}
            </>
          )}
          {model.tab === 'rules' && <GroundRules rule={shown.rule} />}
          {model.tab === 'reviews' && (
            <>
              <ReviewsPanel place={ground} />
              <WideButton look="outlined" onClick={model.review}>
                写评价
              </WideButton>
            </>
          )}
        </CardColumn>
      )}
    </PlacePage>
  )
})
