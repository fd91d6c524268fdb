/*
 * Builds the model for one session and chooses what stands below the header: loading, failure, an
 * offer to fetch the route, a note that there are too few points, or the map with its controls.
 * The model's load state and point count decide this, and a poster lies on top while the model
 * holds one.
 */
import { observer } from 'mobx-react-lite'
import { PageHeaderBar } from '../../common/controls/PageHeaderBar'
import { EmptyView } from '../../common/loading/loadStateViews'
import { FailedView, LoadingView } from '../../common/loading/waitingViews'
import { usePageModel } from '../../common/PageLife'
import { TrackPosterDialog } from '../poster/TrackPosterDialog'
import { CompactControlPanel, FullControlPanel } from './ControlPanel'
import { ReplayMap } from './ReplayMap'
import { TrackPlaybackModel } from './TrackPlaybackModel'
import styles from './TrackPlaybackPage.module.css'

/** Replays a recorded track on a map. */
export const TrackPlaybackPage = observer(({ sessionId }: { sessionId: string }) => {
  const model = usePageModel(life => new TrackPlaybackModel(life, sessionId))
  return (
    <div className={styles.page}>
      <PageHeaderBar title={model.session?.title.trim() || '轨迹回放'} />
      <main className={styles.content}>
        <Content model={model} />
      </main>
    </div>
  )
})

const Content = observer(({ model }: { model: TrackPlaybackModel }) => {
  const { status, message, reload } = model.track
  // The load state comes first: before a track is loaded the model can't play either, and the note
  // about too few points would show too early.
  if (status === 'failed') return <FailedView message={message} retry={reload} />
  if (status !== 'loaded') return <LoadingView />
  if (model.lacksPoints)
    return (
      <EmptyView text="这条轨迹的路线还在云端">
        <button
          type="button"
          className={styles.fetch}
          onClick={model.fetchPoints}
          disabled={model.fetching.busy}
        >
          {model.fetching.busy ? '正在取回' : '从云端取回'}
        </button>
      </EmptyView>
    )
  if (!model.canPlay) return <EmptyView text="轨迹点不足，无法回放" />
  // From here on there are a session and at least two points. The map's key is the number of
  // points, so that fetched ones lead to a new map.
  return (
    <>
      <ReplayMap key={model.playback!.points.length} model={model} />
      {model.compactPanel ? <CompactControlPanel model={model} /> : <FullControlPanel model={model} />}
      {model.poster && (
        <TrackPosterDialog
          session={model.session!}
          points={model.playback!.points}
          close={model.closePoster}
        />
      )}
    </>
  )
})
