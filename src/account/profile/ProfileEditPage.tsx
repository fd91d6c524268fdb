/*
 * Shows the form for avatar and nickname, and supplies the model with the way to pick a picture.
 * All state is in the model: the page calls its methods on taps and typing, and draws again when
 * the form arrives or a save begins. Going back runs through model.leave, which can ask first when
 * something was changed.
 */
import { ChevronRight, User } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { Avatar } from '../../common/controls/Avatar'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { LoadingView } from '../../common/loading/waitingViews'
import { usePageModel } from '../../common/PageLife'
import { askChoice } from '../../common/popups/dialogs'
import { usePictureAddress } from '../../media/picture'
import { pickImage } from '../../platform/imagePicker'
import { smallerImage } from '../../platform/pictures/smallerImage'
import { ProfileEditModel } from './ProfileEditModel'
import styles from './ProfileEditPage.module.css'

const avatarSide = 800

async function pickAvatar(): Promise<Blob | undefined> {
  const source = await askChoice([
    { label: '拍照', value: 'camera' },
    { label: '从相册选择', value: 'library' },
  ] as const)
  // Each step runs only if the one before gave something. Without a source no picker opens, and
  // without a picture nothing is scaled; the empty result then makes changeAvatar stop.
  const picture = source && (await pickImage(source))
  return picture && smallerImage(picture, avatarSide)
}

export const ProfileEditPage = observer(() => {
  // The picker is passed in, so the model itself knows nothing of dialogs or the camera.
  const model = usePageModel(life => new ProfileEditModel(life, pickAvatar))
  // As a hook it has to run on every render, so it stands before the check for the form; until
  // then model.avatar gives the address known from the session or the server.
  const avatar = usePictureAddress(model.avatar)
  // Only a running save disables the button, not an avatar on its way up, since submit waits for
  // the upload itself.
  const saving = model.saving.busy
  return (
    <Page title="个人信息" onBack={model.leave}>
      {!model.form ? (
        <LoadingView />
      ) : (
        <>
          <div className={styles.card}>
            <button type="button" className={styles.row} onClick={model.changeAvatar}>
              头像
              {model.avatarHint && <small className={styles.hint}>{model.avatarHint}</small>}
              <Avatar whole url={avatar} fallback={<User />} />
              <ChevronRight className={styles.forward} />
            </button>
            <AppTextField
              className={styles.row}
              plain
              value={model.nickName}
              onChanged={model.setNickName}
              leading={<span className={styles.label}>昵称</span>}
              hintText="请输入昵称"
              maxLength={20}
            />
          </div>
          <WideButton className={styles.save} disabled={saving} onClick={model.save}>
            {saving ? '保存中...' : '保存修改'}
          </WideButton>
        </>
      )}
    </Page>
  )
})
