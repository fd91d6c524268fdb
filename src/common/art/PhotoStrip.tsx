import styles from './PhotoStrip.module.css'
import strip from './photoStrip.svg'

/** A row of small pictures: what a good photo of a catch may show. */
export const PhotoStrip = () => <img className={styles.strip} src={strip} alt="" draggable={false} />
