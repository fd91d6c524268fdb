/*
 * Keeps the state of a form in which users change their nickname and avatar. It starts from the
 * session, then load puts the server's answer and a waiting draft over that. The avatar itself
 * lives in profileDraft; the model follows it through reactions and holds just an object URL for
 * the preview. Saving takes one of two ways, depending on whether a chosen avatar is still to be
 * uploaded. When the page's life ends, the reactions are disposed of and the preview is released.
 */
import { reaction, runInAction } from 'mobx'
import { makeModel } from '../base/model'
import { text } from '../base/readers'
import { errorText } from '../common/loading/LoadState'
import { OneAtATime } from '../common/loading/OneAtATime'
import type { PageLife } from '../common/PageLife'
import { askBeforeLeaving } from '../common/popups/askBeforeLeaving'
import { showLoadingOverlay, showToast } from '../common/popups/toast'
import { uploadProgress } from '../media/uploads/uploadProgress'
import { fileOfPhoto } from '../media/uploads/waitingPhotos'
import { requireSignIn } from '../navigation/requireSignIn'
import { inTime } from '../platform/inTime'
import { logInfo, logWarning } from '../platform/log'
import { session } from '../store/session'
import { fetchUserCenter, modifyUserInfo } from './api'
import {
  avatarPhoto,
  chooseAvatar,
  forgetProfileDraft,
  forgetUnsavedAvatar,
  isAvatarUnsaved,
  loadProfileDraft,
  newAvatarUrl,
  saveWithAvatar,
  waitingProfile,
} from './profileDraft'

/** Milliseconds for which the form waits for what another phone may have changed. */
const patience = 3000

export class ProfileEditModel {
  loading = true
  nickName = session.user?.nickName ?? ''
  /** With which the form began. */
  private formerName = ''
  /** The avatar that the server has. */
  private reportedAvatarUrl = session.user?.avatarUrl ?? ''
  /** The chosen picture itself, while the phone has it. */
  private chosenPicture?: string
  /**
   * The form offers no way to edit province and city; they are kept to be sent along with the
   * name.
   */
  private province = session.user?.province
  private city = session.user?.city
  readonly saving = new OneAtATime()
  readonly choosing = new OneAtATime()
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    private readonly pickAvatar: () => Promise<Blob | undefined>,
  ) {
    // The check is passed as a function, so it is made when somebody leaves and not now, when
    // nothing has changed yet.
    this.leave = askBeforeLeaving(life, () => this.isChanged)
    makeModel<ProfileEditModel, 'pickAvatar'>(this, { pickAvatar: false, leave: false })
    void this.load()
    life.onEnd(
      reaction(
        () => avatarPhoto()?.id,
        photoId => void this.showChosen(photoId),
        { fireImmediately: true },
      ),
    )
    // Speaks up only when the same photo goes from no address to having one. Choosing another
    // photo changes the id and stays silent, as does a photo that was uploaded before the form
    // opened.
    life.onEnd(
      reaction(avatarPhoto, (photo, before) => {
        if (photo?.address && before?.id === photo.id && !before.address) showToast('上传成功')
      }),
    )
    // Releasing the preview counts on life.open being false by now: otherwise showChosen would
    // return early while a photo is still there.
    life.onEnd(() => {
      void this.showChosen(undefined)
      forgetUnsavedAvatar().catch(error => logWarning('未能移除未保存的头像', error))
    })
  }

  /**
   * While loading, formerName is still empty, so a name from the session would look like an edit.
   * An unsaved avatar counts even then.
   */
  private get isChanged(): boolean {
    return (!this.loading && this.nickName !== this.formerName) || isAvatarUnsaved()
  }

  /**
   * The local picture comes first, as it can be shown before the upload has given an address.
   */
  get avatarUrl(): string {
    return this.chosenPicture ?? newAvatarUrl() ?? this.reportedAvatarUrl
  }

  /** How it stands with an avatar that the server does not have yet. */
  get avatarHint(): string | undefined {
    if (newAvatarUrl()) return '新头像保存后生效'
    const photo = avatarPhoto()
    // Covers two cases: without a photo there is no hint, and a refused one shows its refusal.
    if (!photo || photo.refusal) return photo?.refusal
    return uploadProgress.textOf(photo.id) ?? '等待上传，联网后自动继续'
  }

  private async load() {
    try {
      // Must come before the request, so that the draft is at hand for the finally block even if
      // the server fails or takes longer than patience.
      await loadProfileDraft()
      const profile = await inTime(fetchUserCenter(this.life.signal), patience, '个人信息未能及时刷新')
      runInAction(() => {
        this.nickName = text(profile.nickName) ?? this.nickName
        this.reportedAvatarUrl = text(profile.avatarUrl) ?? this.reportedAvatarUrl
        this.province = text(profile.province) ?? this.province
        this.city = text(profile.city) ?? this.city
      })
    } catch {
      // The form then begins with what this phone knows.
      logInfo('个人信息未能刷新')
    } finally {
      // Runs after success and failure alike. A name still waiting to be submitted beats the
      // server's, which is older. Setting formerName to the result makes the form start out
      // unchanged.
      runInAction(() => {
        this.nickName = waitingProfile()?.nickName ?? this.nickName
        this.formerName = this.nickName
        this.loading = false
      })
    }
  }

  setNickName(nickName: string) {
    this.nickName = nickName
  }

  async save() {
    const nickName = this.nickName.trim()
    if (!nickName) return showToast('请输入昵称')
    await this.saving.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      const hide = showLoadingOverlay('保存中...')
      try {
        await this.submit({ nickName, ...this.place })
        this.life.close(true)
      } catch (error) {
        showToast(errorText(error, '保存失败'))
      } finally {
        hide()
      }
    })
  }

  private async submit(fields: { nickName: string; province?: string; city?: string }) {
    const [photo, avatarUrl] = [avatarPhoto(), newAvatarUrl()]
    // Only a photo that has neither an address nor a refusal waits here. A refused one falls
    // through, so it doesn't hold up the name.
    if (photo && !avatarUrl && !photo.refusal) {
      await saveWithAvatar(fields)
      return showToast('已保存，头像上传后自动提交')
    }
    await modifyUserInfo({ ...fields, ...(avatarUrl && { avatarUrl }) })
    if (photo || avatarUrl) await forgetProfileDraft()
    showToast('提交成功，审核后自动更新')
  }

  /** A place that is not known is left out, so that saving never empties it. */
  private get place() {
    // The province stands in for an unknown city: 北京 without a city gives 北京 for both.
    return { province: this.province, city: this.city ?? this.province }
  }

  async changeAvatar() {
    await this.choosing.run(async () => {
      try {
        const picture = await this.pickAvatar()
        // The page may have closed while the picker was open; the picture is then dropped.
        if (picture && this.life.open) await chooseAvatar(picture)
      } catch (error) {
        showToast(errorText(error, '图片无法使用，请换一张'))
      }
    })
  }

  private async showChosen(photoId: string | undefined) {
    const file = photoId && (await fileOfPhoto(photoId).catch(() => undefined))
    // Reading the file takes time, and another photo may have been chosen meanwhile, so a late
    // result must not replace the newer preview. After the page has closed this check is passed
    // over, to let the release below happen.
    if (this.life.open && avatarPhoto()?.id !== photoId) return
    runInAction(() => {
      // An object URL keeps its blob in memory until it is revoked, so the old one goes before the
      // field is overwritten.
      if (this.chosenPicture) URL.revokeObjectURL(this.chosenPicture)
      this.chosenPicture = file && this.life.open ? URL.createObjectURL(file) : undefined
    })
  }
}
