import { anyText, optional, orElse } from '../base/readers'
import { SyncedList, syncedForm } from '../store/SyncedList'

/** Objects carry tags by their ids. Tags come from the server; this app only keeps them. */
export const mapTags = new SyncedList('map_tag', {
  name: 'mapTagsV1',
  ...syncedForm({ name: orElse(anyText, ''), color: optional(anyText) }),
})
