/*
 * Shows the summary of a place's reviews and below it all of them, page by page, with up to eight
 * tags to filter by. One `ReviewsModel`, made for the life of the page, feeds both parts, and
 * pulling to refresh goes through its `loads`. The list waits until the summary is no longer
 * loading, so that the summary cannot push it down; a failed summary does not hold it back.
 */
import { observer } from 'mobx-react-lite'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView, PagedView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { RatingSummary, ReviewTags } from './RatingSummary'
import { ReviewCard } from './ReviewCard'
import { ReviewsModel } from './ReviewsModel'
import type { ReviewedPlace } from './reviewedPlace'

/** All that users say about a place. */
export const UserReviewsPage = observer(({ place }: { place: ReviewedPlace }) => {
  // `all` matters for shops and markets: it makes `reviewSubject` ask under `reviewType` instead
  // of `placeType`, so the answer may differ from that on the place's own page.
  const model = usePageModel(life => new ReviewsModel(life, place, 'all'))
  return (
    <Page title="用户评价" onRefresh={model.loads.refresh} bare>
      <CardColumn>
        <LoadView state={model.summary}>
          {summary => (
            <>
              <SoftCard>
                <RatingSummary summary={summary} />
              </SoftCard>
              {summary.tags.length > 0 && (
                <SoftCard>
                  <ReviewTags tags={summary.tags.slice(0, 8)} chosen={model.tag} onChoose={model.chooseTag} />
                </SoftCard>
              )}
            </>
          )}
        </LoadView>
        {model.summary.status !== 'loading' && (
          <PagedView list={model.list} empty="暂无评价" end="没有更多评价了">
            {review => (
              <SoftCard key={review.id}>
                <ReviewCard review={review} onUseful={model.markUseful} />
              </SoftCard>
            )}
          </PagedView>
        )}
      </CardColumn>
    </Page>
  )
})
