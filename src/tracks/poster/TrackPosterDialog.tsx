/*
 * Shows the poster's card, and beside it a map of the track until that map's picture has been
 * taken. `draw` hands the card's element to the model, which first takes the picture and sets
 * `mapDone`; this removes the map here and puts its picture into the card. Only then is the card
 * itself drawn, with the plain route if no picture came.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { PageLife } from '../../common/PageLife'
import { MapView } from '../../map/MapView'
import { SharePictureDialog } from '../../media/sharing/SharePictureDialog'
import type { DrawnPicture } from '../../media/sharing/SharePictureModel'
import type { TrackSession } from '../../objects/tracks/trackSession'
import type { PlaybackPoint } from '../playback/playbackPoint'
import { TrackPosterCard } from './TrackPosterCard'
import { TrackPosterModel } from './TrackPosterModel'

interface TrackPosterDialogProps {
  session: TrackSession
  points: readonly PlaybackPoint[]
  close: DrawnPicture['close']
}

/** Makes a poster of a track, as large as the screen. */
export const TrackPosterDialog = observer(({ session, points, close }: TrackPosterDialogProps) => {
  const [life] = useState(() => new PageLife())
  // Runs for the first render only, so the poster keeps the size the page had then.
  const [model] = useState(() => {
    const { clientWidth: width, clientHeight: height } = document.body
    return new TrackPosterModel(life, points, { width, height })
  })
  // The model's map is bound to this life, which ends when the dialog goes.
  useEffect(() => () => life.end(), [life])
  const card = useRef<HTMLDivElement>(null)
  return (
    <SharePictureDialog
      title="轨迹分享图"
      waiting="正在生成轨迹海报..."
      failed="海报生成失败，请重试"
      save="保存图片"
      fileName="track_poster"
      whole
      draw={() => model.draw(card.current!)}
      close={close}
    >
      {!model.mapDone && (
        <div style={{ position: 'relative', ...model.size }}>
          <MapView map={model.track.map} still />
        </div>
      )}
      <div ref={card}>
        <TrackPosterCard session={session} points={points} size={model.size} map={model.map} />
      </div>
    </SharePictureDialog>
  )
})
