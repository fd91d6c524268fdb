import { observer } from 'mobx-react-lite'
import { CardColumn, LabelValueRow, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { dash } from '../../common/format'
import { LoadState } from '../../common/loading/LoadState'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../navigation/PageLife'
import { fetchCatchDetail } from '../api'
import { placeText } from './catchDetail'

export const CatchDetailPage = observer(({ id }: { id: string }) => {
  const detail = usePageModel(life => new LoadState(life, signal => fetchCatchDetail(id, signal)))
  return (
    <Page title="渔获详情" onRefresh={() => detail.refresh()} bare>
      <LoadView state={detail}>
        {shown => (
          <CardColumn>
            <SoftCard title={shown.fishName ?? '渔获'}>
              <LabelValueRow label="钓友" value={shown.nickName ?? dash} />
              <LabelValueRow label="地点" value={placeText(shown) ?? dash} />
            </SoftCard>
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})
