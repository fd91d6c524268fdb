import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { Page } from '../common/controls/Page'
import { LoadView } from '../common/loading/loadStateViews'
import type { CommonDetail } from './commonDetail'
import { PlaceActionBar, type PlaceActionBarProps } from './PlaceActionBar'
import type { PlaceModel } from './PlaceModel'

interface PlacePageProps<Detail extends CommonDetail> extends PlaceActionBarProps {
  place: PlaceModel<Detail>
  title: string
  /** In the header. */
  actions?: ReactNode
  /** Missing where the page can't be pulled. */
  onRefresh?: () => Promise<void>
  children: (detail: Detail) => ReactNode
}

/** The page of a place with its details, and what the user can do with it in a bar below. */
export const PlacePage = observer(<Detail extends CommonDetail>(props: PlacePageProps<Detail>) => {
  const { place, title, actions, onRefresh, children, ...bar } = props
  const { detail, loads } = place
  return (
    <Page
      title={title}
      actions={detail.value && actions}
      onRefresh={onRefresh}
      footer={detail.value && <PlaceActionBar place={place} {...bar} />}
      tellsHours
      bare
    >
      <LoadView state={detail} retry={onRefresh ?? loads.refresh}>
        {children}
      </LoadView>
    </Page>
  )
}) as <Detail extends CommonDetail>(props: PlacePageProps<Detail>) => ReactNode
