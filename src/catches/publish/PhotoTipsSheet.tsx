/*
 * Shows a bottom sheet with four example pictures, each with a caption and a check mark. It keeps
 * no state: the caller decides through visible whether it is open, and both the sheet and the
 * button at its end only call onClose.
 */
import { Check } from 'lucide-react'
import { Photo } from '../../common/controls/PhotoTile'
import { WideButton } from '../../common/controls/WideButton'
import { BottomSheet } from '../../common/popups/BottomSheet'
import styles from './PhotoTipsSheet.module.css'
import clearFish from './pictures/clear-fish.svg'
import equipment from './pictures/equipment.svg'
import surroundings from './pictures/surroundings.svg'
import withAngler from './pictures/with-angler.svg'

/**
 * The caption also serves as the React key of its figure, so no two tips may share one.
 */
const tips = [
  { picture: clearFish, caption: '鱼体清晰无遮挡有参照物' },
  { picture: surroundings, caption: '钓点环境完整照片清晰' },
  { picture: withAngler, caption: '钓者与渔获合照钓鱼动作图' },
  { picture: equipment, caption: '搭配饵料、钓法、鱼情说明' },
]

interface Props {
  /**
   * Stays true until the caller changes it, so onClose has to lead to a new value here.
   */
  visible: boolean
  onClose: () => void
}

/** Which photos others like to see. */
export const PhotoTipsSheet = ({ visible, onClose }: Props) => (
  <BottomSheet visible={visible} onClose={onClose} title="如何获得更多鱼石奖励?">
    <p className={styles.subtitle}>请上传这样的照片:</p>
    <div className={styles.tips}>
      {tips.map(({ picture, caption }) => (
        <figure key={caption}>
          <span className={styles.picture}>
            <Photo address={picture} />
            <Check className={styles.check} />
          </span>
          <figcaption>{caption}</figcaption>
        </figure>
      ))}
    </div>
    <WideButton onClick={onClose}>了解了</WideButton>
  </BottomSheet>
)
