import styles from './PhotoStrip.module.css'
import strip from './photoStrip.svg'

/** What a good photo of a catch may show, at a glance. */
export const PhotoStrip = () => <img className={styles.strip} src={strip} alt="" draggable={false} />
