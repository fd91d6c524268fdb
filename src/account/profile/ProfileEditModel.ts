import { reaction, runInAction } from 'mobx'
import type { EditTimes } from '../../base/editTimes'
import { makeModel } from '../../base/model'
import { randomId } from '../../base/randomId'
import { record, text, textOrEmpty } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import { showLoadingOverlay, showToast } from '../../common/popups/toast'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { inBytes } from '../../media/photoInfo'
import { type Picture, referenceTo, waitingPhotoOf } from '../../media/picture'
import { uploadProgress } from '../../media/uploads/uploadProgress'
import { type WaitingPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { requireSignIn } from '../../navigation/requireSignIn'
import { serverNow } from '../../net/serverClock'
import { inTime } from '../../platform/inTime'
import { logInfo } from '../../platform/log'
import { RecordList } from '../../store/RecordList'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { fetchUserCenter, modifyUserInfo } from '../api'
import { forgetSent, loadSavedProfile, sendLater, waitingAvatar, waitingName } from './savedProfile'

interface ProfileDraft {
  id: string
  nickName: string
}

const drafts = new RecordList<ProfileDraft>('profile_forms', {
  ofForms: true,
  read: record({ ...draftFields, id: text, nickName: textOrEmpty }),
})

/** Milliseconds for which the form waits for what another phone may have changed. */
const patience = 3000

export class ProfileEditModel {
  /** Missing until it is known with what it begins. */
  form?: FormDraft<ProfileDraft>
  /** The avatar that the server has. */
  private reportedAvatarUrl = session.user?.avatarUrl ?? ''
  private province = session.user?.province
  private city = session.user?.city
  readonly saving = new OneAtATime()
  readonly choosing = new OneAtATime()
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    private readonly pickAvatar: () => Promise<Blob | undefined>,
  ) {
    this.leave = askBeforeLeaving(
      life,
      () => this.form?.isChanged === true,
      () => this.form?.forget(),
    )
    makeModel<ProfileEditModel, 'pickAvatar'>(this, { pickAvatar: false, leave: false })
    void this.load()
    life.onEnd(
      reaction(
        () => this.chosen,
        (photo, before) => {
          if (photo?.address && before?.id === photo.id && !before.address) showToast('上传成功')
        },
      ),
    )
  }

  get nickName(): string {
    return this.form?.words.nickName ?? ''
  }

  get avatar(): Picture {
    const waiting = waitingAvatar()
    return this.form?.photos.pictures[0] ?? (waiting ? referenceTo(waiting.id) : this.reportedAvatarUrl)
  }

  /** That of the form, on its way to the image host. */
  private get chosen(): WaitingPhoto | undefined {
    const [reference = ''] = this.form?.photos.references ?? []
    return waitingPhotos.get(waitingPhotoOf(reference) ?? '')
  }

  /** How it stands with an avatar that the server does not have yet. */
  get avatarHint(): string | undefined {
    const photo = this.chosen ?? waitingAvatar()
    if (!photo || photo.refusal) return photo?.refusal
    if (photo.address) return '新头像保存后生效'
    return uploadProgress.textOf(photo.id) ?? '等待上传，联网后自动继续'
  }

  private async load() {
    let nickName = session.user?.nickName ?? ''
    try {
      await loadSavedProfile()
      const profile = await inTime(fetchUserCenter(this.life.signal), patience, '个人信息未能及时刷新')
      nickName = text(profile.nickName) ?? nickName
      runInAction(() => {
        this.reportedAvatarUrl = text(profile.avatarUrl) ?? this.reportedAvatarUrl
        this.province = text(profile.province) ?? this.province
        this.city = text(profile.city) ?? this.city
      })
    } catch {
      // The form then begins with what this phone knows.
      logInfo('个人信息未能刷新')
    }
    const untouched = { id: 'form', nickName: waitingName() ?? nickName }
    const form = await FormDraft.open(drafts, untouched, { kind: 'avatar', most: 1, sources: {} })
    runInAction(() => {
      this.form = form
    })
  }

  setNickName(nickName: string) {
    this.form?.change({ nickName })
  }

  async save() {
    const { form } = this
    const nickName = this.nickName.trim()
    if (!form || !nickName) return showToast('请输入昵称')
    await this.saving.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      const hide = showLoadingOverlay('保存中...')
      try {
        showToast(await this.submit(form, nickName))
        form.forget()
        this.life.close(true)
      } catch (error) {
        showToast(errorText(error, '保存失败'))
      } finally {
        hide()
      }
    })
  }

  /** Gives what has come of it, in words. */
  private async submit(form: FormDraft<ProfileDraft>, nickName: string): Promise<string> {
    const { chosen } = this
    const now = serverNow()
    const edits: EditTimes = {
      ...(nickName !== form.untouched.nickName && { nickName: now }),
      ...(chosen && !chosen.refusal && { avatarUrl: now }),
    }
    if (chosen && !chosen.refusal && !chosen.address) {
      await writeRecords(write => form.handOver(write, sendLater(write, { nickName, edits })))
      return '已保存，头像上传后自动提交'
    }
    // A place that is not known is left out, so that saving never empties it.
    const place = { province: this.province, city: this.city ?? this.province }
    await modifyUserInfo({ nickName, ...place, avatarUrl: chosen?.address }, edits)
    await forgetSent(edits)
    return '提交成功，审核后自动更新'
  }

  /** In place of one that was chosen before. */
  async changeAvatar() {
    await this.choosing.run(async () => {
      try {
        const file = await this.pickAvatar()
        const picture = file && { id: randomId(), ...(await inBytes(file)), takenAt: new Date() }
        if (picture && this.life.open) this.form?.photos.replaceBy(picture)
      } catch (error) {
        showToast(errorText(error, '图片无法使用，请换一张'))
      }
    })
  }
}
