import { isPhoneFull } from '../../platform/isPhoneFull'
import { askYesOrNo } from './dialogs'

/**
 * Stores what may be nowhere else, such as the photo of a fish that swims again by now. A full phone tries again when
 * its user has made room.
 */
export async function untilKept(store: () => Promise<void>): Promise<void> {
  for (;;)
    try {
      return await store()
    } catch (error) {
      // Whoever only turns away has not given it up.
      if (!isPhoneFull(error) || (await askYesOrNo(question)) === false) throw error
    }
}

const question = {
  title: '手机空间不足',
  content: '照片还没有存下来。先去清理出空间，再回来点“重试”。',
  confirm: '重试',
  cancel: '放弃照片',
}
