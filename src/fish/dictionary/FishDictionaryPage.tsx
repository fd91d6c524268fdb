import { observer } from 'mobx-react-lite'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../navigation/PageLife'
import { FishDictionaryModel } from './FishDictionaryModel'
import { FishSummaryCard } from './FishSummaryCard'
import { ProfileRows } from './SpeciesTabs'

/** All about one species. */
export const FishDictionaryPage = observer(({ fishId }: { fishId: string }) => {
  const { detail } = usePageModel(life => new FishDictionaryModel(life, fishId))
  return (
    <Page title={detail.value?.fishName ?? '鱼种详情'} onRefresh={detail.refresh} bare>
      <LoadView state={detail}>
        {fish => (
          <CardColumn>
            <FishSummaryCard fish={fish} />
            <SoftCard title="鱼种属性">
              <ProfileRows fish={fish} />
            </SoftCard>
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})
