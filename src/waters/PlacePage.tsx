import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { dayOf } from '../base/chinaTime'
import { Page } from '../common/controls/Page'
import { WideButton } from '../common/controls/WideButton'
import { LoadView } from '../common/loading/loadStateViews'
import { runningTime } from '../common/minuteClock'
import { DangerStrip } from '../common/sky/DangerStrip'
import { isDangerousAt } from '../common/sky/heed'
import { periodInWords } from '../shared/season'
import type { Stretch } from '../shared/sky/judgement'
import { isClosed } from './closedTag'
import type { CommonDetail } from './commonDetail'
import { PlaceActionBar, type PlaceActionBarProps } from './PlaceActionBar'
import type { PlaceModel } from './PlaceModel'
import styles from './PlacePage.module.css'

interface PlacePageProps<Detail extends CommonDetail> extends Omit<PlaceActionBarProps, 'isDiscouraged'> {
  place: PlaceModel<Detail>
  title: string
  /** In the header. */
  actions?: ReactNode
  /** Of a place to which people go to fish: they lead its page. */
  dangers?: readonly Stretch[]
  /** Missing where the page can't be pulled. */
  onRefresh?: () => Promise<void>
  children: (detail: Detail) => ReactNode
}

/** The page of a place with its details, and what the user can do with it in a bar below. */
export const PlacePage = observer(<Detail extends CommonDetail>(props: PlacePageProps<Detail>) => {
  const { place, title, actions, dangers = [], onRefresh, children, ...bar } = props
  const { detail, loads, follow } = place
  const { closure } = detail.value ?? {}
  const isShut = detail.value && isClosed(detail.value)
  // Whoever may not fish there needs no warning for it.
  const warned = detail.value && !isShut ? dangers : []
  return (
    <Page
      title={title}
      actions={detail.value && actions}
      onRefresh={onRefresh}
      footer={
        detail.value ? (
          <PlaceActionBar
            place={place}
            {...bar}
            isDiscouraged={isShut || isDangerousAt(warned, new Date(runningTime()))}
          />
        ) : (
          detail.isGone &&
          follow.followed && (
            <WideButton look="outlined" disabled={follow.busy} onClick={follow.followPlace}>
              取消收藏
            </WideButton>
          )
        )
      }
      tellsHours
      bare
    >
      <DangerStrip dangers={warned} />
      {closure && closure.until >= dayOf(runningTime()) && (
        <p className={styles.closure} role="note">
          {periodInWords(closure)}暂停开放
        </p>
      )}
      <LoadView state={detail} retry={onRefresh ?? loads.refresh}>
        {children}
      </LoadView>
    </Page>
  )
}) as <Detail extends CommonDetail>(props: PlacePageProps<Detail>) => ReactNode
