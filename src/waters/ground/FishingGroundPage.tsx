import { observer } from 'mobx-react-lite'
import { ChoiceChip } from '../../common/controls/ChoiceChip'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { WideButton } from '../../common/controls/WideButton'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { PlaceActionBar } from '../PlaceActionBar'
import type { MapPlace } from '../place'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { showClaimDialog } from './ClaimDialog'
import { FishingGroundModel, type GroundTab } from './FishingGroundModel'
import styles from './FishingGroundPage.module.css'
import { GroundHeader } from './GroundHeader'
import { GroundInfo, GroundRules } from './GroundInfo'

const tabs: [GroundTab, string][] = [
  ['info', '基本信息'],
  ['rules', '规则'],
  ['reviews', '钓友评价'],
]

/** A ground where people pay to fish: what it looks like, offers and costs, its rules, and what others say. */
export const FishingGroundPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new FishingGroundModel(life, place))
  const { value: ground } = model.ground
  return (
    <Page
      title="钓场详情"
      // The bar below is full.
      actions={ground && <HeaderAction label="反馈" onClick={model.correct} />}
      onRefresh={model.refresh}
      footer={
        ground && (
          <PlaceActionBar
            follow={model.follow}
            onReview={model.review}
            onCall={ground.contactPhone ? model.call : undefined}
            onNavigate={model.navigate}
            onClaim={ground.claimed ? undefined : showClaimDialog}
          />
        )
      }
      bare
    >
      <LoadView state={model.ground} retry={model.refresh}>
        {shown => (
          <CardColumn>
            <GroundHeader ground={shown} name={model.name} />
            <div className={styles.tabs}>
              {tabs.map(([tab, label]) => (
                <ChoiceChip key={tab} chosen={model.tab === tab} onChoose={() => model.choose(tab)}>
                  {label}
                </ChoiceChip>
              ))}
            </div>
            {model.tab === 'info' && <GroundInfo ground={shown} name={model.name} onCall={model.call} />}
            {model.tab === 'rules' && <GroundRules rule={shown.rule} />}
            {model.tab === 'reviews' && (
              <>
                <ReviewsPanel model={model.reviews} />
                <WideButton look="outlined" onClick={model.review}>
                  写评价
                </WideButton>
              </>
            )}
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})
