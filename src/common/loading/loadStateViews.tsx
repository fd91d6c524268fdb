import { CloudOff, Inbox } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useMemo } from 'react'
import { formatDay, isChinasClock, withYear } from '../days'
import { FaultBoundary } from './FaultBoundary'
import { LoadingShapes, type Shape } from './LoadingShapes'
import type { LoadState } from './LoadState'
import { LongList, whenInSight } from './LongList'
import styles from './loadStateViews.module.css'
import type { PagedList } from './PagedList'
import { drawingFailedText, FailedView } from './waitingViews'

export function EmptyView({ text = '暂无数据', children }: { text?: string; children?: ReactNode }) {
  return (
    <div className={styles.view}>
      <Inbox className={styles.picture} strokeWidth={1.2} />
      <span className={styles.muted}>{text}</span>
      {children}
    </div>
  )
}

/**
 * Says how old the content below is, by the clock that most such pages go by. It appears late, as a fresh answer
 * mostly comes before that.
 */
export function EarlierNotice({ since }: { since: Date }) {
  return (
    <p className={`${styles.earlier} ${navigator.onLine ? styles.awaiting : ''}`} role="status">
      <CloudOff />
      显示的是 {formatDay(since, withYear(since, 'M月d日 HH:mm'))}
      {isChinasClock() ? ' ' : '（北京时间）'}的数据
    </p>
  )
}

/** Calls `children` below the boundary, which catches only what fails in components below it. */
const Drawn = observer(<T,>({ value, children }: { value: T; children: (value: T) => ReactNode }) =>
  children(value),
) as <T>(props: { value: T; children: (value: T) => ReactNode }) => ReactNode

/** What resolves to nothing would seem to load for ever. */
type Value = NonNullable<unknown>

interface LoadViewProps<T extends Value> {
  state: LoadState<T>
  /** For a page with several loads, which mostly fail together: tries all of them again. */
  retry?: () => void
  /** What the content will look like. */
  shape?: Shape
  /** Shows no age of the content. */
  ageless?: boolean
  children: (value: T) => ReactNode
}

/** Shows what a page has loaded, or that it is loading, or why it failed and a way to try again. */
export const LoadView = observer(<T extends Value>(props: LoadViewProps<T>) => {
  const { state, retry = state.reload, shape, ageless, children } = props
  if (state.status === 'idle') return null
  if (state.status === 'failed' && state.isGone) return <EmptyView text={state.message} />
  if (state.status === 'failed') return <FailedView message={state.message} retry={retry} />
  if (state.status === 'loading' || state.value === undefined) return <LoadingShapes shape={shape} />
  return (
    <>
      {state.since && !ageless && <EarlierNotice since={state.since} />}
      <FaultBoundary fallback={() => <FailedView message={drawingFailedText} retry={state.reload} />}>
        <Drawn value={state.value}>{children}</Drawn>
      </FaultBoundary>
    </>
  )
}) as <T extends Value>(props: LoadViewProps<T>) => ReactNode

interface PagedFrameProps {
  list: PagedList<{ id: string }>
  empty?: string
  /** Stands below the words for an empty list. */
  emptyHint?: ReactNode
  /** Stands below the last item. */
  end?: string
  children: ReactNode
}

/** The same for a list that comes page by page, with its last line. Reaching the end asks for more. */
export const PagedFrame = observer(({ list, empty, emptyHint, end, children }: PagedFrameProps) => {
  if (list.status === 'failed') return <FailedView message={list.message} retry={list.reload} />
  if (list.status === 'loading') return <LoadingShapes shape="rows" />
  return (
    <>
      {list.since && <EarlierNotice since={list.since} />}
      {list.empty ? (
        <EmptyView text={empty}>{emptyHint}</EmptyView>
      ) : (
        <>
          {children}
          <ListEnd list={list} text={end} />
        </>
      )}
    </>
  )
})

interface PagedViewProps<T extends { id: string }> extends Omit<PagedFrameProps, 'list' | 'children'> {
  list: PagedList<T>
  /** As for a `LongList`. */
  inGrid?: boolean
  children: (item: T) => ReactNode
}

/** For a list that shows its items one after the other. */
export const PagedView = observer(
  <T extends { id: string }>({ list, inGrid, children, ...texts }: PagedViewProps<T>) => (
    <PagedFrame list={list} {...texts}>
      <LongList items={list.items} inGrid={inGrid}>
        {children}
      </LongList>
    </PagedFrame>
  ),
) as <T extends { id: string }>(props: PagedViewProps<T>) => ReactNode

/** Nothing once all is there. */
function endText({ loading, more, interrupted }: PagedList<{ id: string }>) {
  if (loading === 'next') return '加载中...'
  if (!more) return undefined
  return interrupted ? '加载失败，点击重试' : '上拉加载更多'
}

const ListEnd = observer(
  ({ list, text = '没有更多消息了' }: { list: PagedList<{ id: string }>; text?: string }) => {
    // One function for all renderings: a new one would watch anew after each failure, and ask again without end.
    const watch = useMemo(() => whenInSight(list.next), [list])
    // A new key watches anew after each page and refresh, and so asks for more while the line is still in sight.
    return (
      <button
        type="button"
        key={`${list.items.length} ${list.loading === 'first'}`}
        ref={watch}
        className={styles.end}
        onClick={() => list.next()}
      >
        {endText(list) ?? text}
      </button>
    )
  },
)
