import { dataAddressOf } from '../../base/dataAddress'
import { showInfo } from '../../common/popups/dialogs'
import styles from './showToKeep.module.css'

/** Every browser can keep a picture on which a finger rests. Other apps know only those whose address holds them. */
export async function showToKeep(picture: Blob) {
  const address = await dataAddressOf(picture)
  await showInfo('长按图片保存', <img className={styles.picture} src={address} alt="要保存的图片" />)
}
