/*
 * Holds the state behind the profile form, from loading to saving. It first asks the server for
 * the current profile, then opens a stored draft on top of it, and until that is done there is no
 * form to edit. A chosen avatar is uploaded at once but becomes part of the profile only when save
 * sends its address together with the name. Saving and choosing have a guard each, so neither runs
 * twice at a time.
 */
import { runInAction } from 'mobx'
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
import type { Picture } from '../../media/picture'
import { requireSignIn } from '../../navigation/requireSignIn'
import { serverNow } from '../../net/serverClock'
import { inTime } from '../../platform/inTime'
import { logInfo } from '../../platform/log'
import { RecordList } from '../../store/RecordList'
import { session } from '../../store/session'
import { fetchUserCenter, modifyUserInfo } from '../api'

interface ProfileDraft {
  id: string
  nickName: string
}

/**
 * The words of the form are kept in a list of their own, apart from the session, until save or
 * leaving calls forget.
 */
const drafts = new RecordList<ProfileDraft>('profile_forms', {
  read: record({ ...draftFields, id: text, nickName: textOrEmpty }),
})

/** Milliseconds for which the form waits for what another phone may have changed. */
const patience = 3000

export class ProfileEditModel {
  /** Missing until it is known with what it begins. */
  form?: FormDraft<ProfileDraft>
  /** The avatar that the server has. */
  private reportedAvatarUrl = session.user?.avatarUrl ?? ''
  /**
   * Province and city can't be edited here. They are kept only to be sent back along with the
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
    this.leave = askBeforeLeaving(
      life,
      () => this.form?.isChanged === true,
      () => this.form?.forget(),
    )
    makeModel<ProfileEditModel, 'pickAvatar'>(this, { pickAvatar: false, leave: false })
    // Not awaited, as a constructor can't wait; the page shows its loading view until form is set.
    void this.load()
  }

  get nickName(): string {
    return this.form?.words.nickName ?? ''
  }

  get avatar(): Picture {
    return this.form?.photos.pictures[0] ?? this.reportedAvatarUrl
  }

  /** How it stands with a new avatar. */
  get avatarHint(): string | undefined {
    // Equal addresses mean that no new avatar is chosen, which also holds while the form is
    // missing.
    if (this.avatar === this.reportedAvatarUrl) return undefined
    return this.choosing.busy ? '图片上传中...' : '新头像保存后生效'
  }

  private async load() {
    let nickName = session.user?.nickName ?? ''
    try {
      // A failure here must not keep the form from opening, so the catch below goes on with the
      // name from the session.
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
    // The starting point against which submit later tells whether the name was changed.
    const untouched = { id: 'form', nickName }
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
    // While the form is still loading, nickName is empty too, so both cases end here. A name of
    // mere spaces is trimmed to nothing and refused as well.
    if (!form || !nickName) return showToast('请输入昵称')
    await this.saving.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      const hide = showLoadingOverlay('保存中...')
      try {
        // When submit throws, forget and close are skipped: the page stays open with all that was
        // entered, and the user can try again.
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
    const [avatarUrl] = await form.photos.upload(this.life.signal)
    const now = serverNow()
    // Only what changed gets a time, as spreading false or undefined adds nothing. A new name
    // without a new avatar gives { nickName: now }, though the name itself is sent in either case.
    const edits: EditTimes = {
      ...(nickName !== form.untouched.nickName && { nickName: now }),
      ...(avatarUrl && { avatarUrl: now }),
    }
    // A place that is not known is left out, so that saving never empties it.
    const place = { province: this.province, city: this.city ?? this.province }
    await modifyUserInfo({ nickName, ...place, avatarUrl }, edits)
    return '提交成功，审核后自动更新'
  }

  /** In place of one that was chosen before. One that doesn't go up is not taken. */
  async changeAvatar() {
    const { photos } = this.form ?? {}
    if (!photos) return
    await this.choosing.run(async () => {
      try {
        const file = await this.pickAvatar()
        // Without a file, or after the page was closed during the choice, the avatar chosen before
        // stays.
        if (!file || !this.life.open) return
        photos.replaceBy({ id: randomId(), ...(await inBytes(file)), takenAt: new Date() })
        await photos.upload(this.life.signal)
        showToast('上传成功')
      } catch (error) {
        // After the page has closed, the failure is dropped without a message and the photo is
        // left in the draft.
        if (!this.life.open) return
        // With no picture left, avatar falls back to the one the server has, not to an earlier
        // choice.
        photos.clear()
        showToast(errorText(error, '上传失败，请重试'))
      }
    })
  }
}
