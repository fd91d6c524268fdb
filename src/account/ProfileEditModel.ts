import { runInAction } from 'mobx'
import { errorText } from '../common/loading/LoadState'
import { OneAtATime } from '../common/loading/oneAtATime'
import { makeModel } from '../common/model'
import { showLoadingOverlay, showToast } from '../common/overlays/toast'
import { text } from '../common/values'
import type { PageLife } from '../navigation/PageLife'
import { uploadFile } from '../net/upload'
import { logInfo } from '../platform/log'
import { session } from '../store/session'
import { fetchUserCenter, modifyUserInfo } from './api'

export class ProfileEditModel {
  loading = true
  nickName = session.user?.nickName ?? ''
  avatarUrl = session.user?.avatarUrl ?? ''
  /** The avatar that the server has; only another one is sent. */
  private reportedAvatarUrl = this.avatarUrl
  private province = session.user?.province
  private city = session.user?.city
  readonly saving = new OneAtATime()
  readonly uploading = new OneAtATime()

  constructor(
    private readonly life: PageLife,
    private readonly pickAvatar: () => Promise<Blob | undefined>,
  ) {
    makeModel<this, 'life' | 'pickAvatar'>(this, {
      life: false,
      pickAvatar: false,
      saving: false,
      uploading: false,
    })
    void this.load()
  }

  private async load() {
    try {
      const profile = await fetchUserCenter(this.life.signal)
      runInAction(() => {
        this.nickName = text(profile.nickName) ?? this.nickName
        this.avatarUrl = this.reportedAvatarUrl = text(profile.avatarUrl) ?? this.avatarUrl
        this.province = text(profile.province) ?? this.province
        this.city = text(profile.city) ?? this.city
      })
    } catch {
      // The stored values are as good a start.
      logInfo('个人信息未能刷新')
    } finally {
      runInAction(() => {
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
      const hide = showLoadingOverlay('保存中...')
      try {
        await modifyUserInfo({ nickName, ...this.place, ...this.changedAvatar })
        showToast('提交成功，审核后自动更新')
        this.life.close(true)
      } catch (error) {
        showToast(errorText(error, '保存失败'))
      } finally {
        hide()
      }
    })
  }

  /** A place that is not known is left out, so that saving never empties it. */
  private get place() {
    return { province: this.province, city: this.city ?? this.province }
  }

  private get changedAvatar() {
    const changed = this.avatarUrl !== '' && this.avatarUrl !== this.reportedAvatarUrl
    return changed ? { avatarUrl: this.avatarUrl } : {}
  }

  async changeAvatar() {
    await this.uploading.run(async () => {
      const picture = await this.pickAvatar()
      if (picture && this.life.open) await this.upload(picture)
    })
  }

  private async upload(picture: Blob) {
    const hide = showLoadingOverlay('图片上传中...')
    try {
      const address = await uploadFile(picture, 'users', { signal: this.life.signal })
      runInAction(() => {
        this.avatarUrl = address
      })
      showToast('上传成功')
    } catch {
      if (this.life.open) showToast('上传失败，请重试')
    } finally {
      hide()
    }
  }
}
