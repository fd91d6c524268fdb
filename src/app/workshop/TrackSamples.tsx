/*
 * Makes tracks of very different length and place, keeps them and opens their playback. A tap runs
 * through `open`: build the track, store it, then push the page with the id of its session.
 */
import { wgs84 } from '../../base/coordinates'
import { push } from '../../navigation/stack'
import { trackPlaybackPage } from '../../tracks/pages'
import { aTrack, keepTrack } from '../../tracks/sampleTracks'
import { Sample, Trigger } from './Sample'

/** They lie among the user's own tracks from then on. */
const tracks = {
  散步: { title: '环岛路散步' },
  几步: { title: '', corners: [wgs84(24.43, 118.09), wgs84(24.4306, 118.0904)] },
  一整天: {
    title: '从早到晚的一整天：开车、坐船、步行，再原路返回',
    speed: 2.4,
    interval: 2880,
    corners: [
      wgs84(24.51, 118.15),
      wgs84(24.62, 118.25),
      wgs84(24.56, 118.42),
      wgs84(24.7, 118.6),
      wgs84(24.55, 118.4),
      wgs84(24.63, 118.24),
      wgs84(24.5101, 118.1501),
    ],
  },
  长途: {
    title: '沿海自驾',
    speed: 25,
    corners: [
      wgs84(24.5, 118.1),
      wgs84(24.9, 118.7),
      wgs84(25.5, 119.4),
      wgs84(26.1, 119.3),
      wgs84(26.7, 120),
    ],
  },
  国外: {
    title: 'Waikīkī',
    corners: [wgs84(21.281, -157.837), wgs84(21.274, -157.825), wgs84(21.262, -157.806)],
  },
}

/**
 * Returns the handler instead of running it, so a track is built and kept only on a tap. The id
 * comes from the name, so each tap on one trigger uses the same id.
 */
const open = (name: keyof typeof tracks) => async () => {
  // What an entry leaves out, such as `corners` for 散步, is up to `aTrack`.
  const track = aTrack({ id: `sample ${name}`, ...tracks[name] })
  // Awaited before the push, as the page is given only the id and not the track.
  await keepTrack(track)
  await push(trackPlaybackPage, { sessionId: track.session.id })
}

/**
 * `Object.keys` is typed as plain strings; the cast gives back the names that `open` accepts.
 */
export const TrackSamples = () => (
  <Sample name="trackPlaybackPage">
    {(Object.keys(tracks) as (keyof typeof tracks)[]).map(name => (
      <Trigger key={name} label={name} run={open(name)} />
    ))}
  </Sample>
)
