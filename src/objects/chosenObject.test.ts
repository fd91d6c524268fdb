/*
 * Follows one marker through choosing, hiding and choosing again, with `letGoOfHidden` watching,
 * to show that only the step from visible to hidden clears the selection.
 */
import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { PageLife } from '../common/PageLife'
import { type HomeMap, MapSelection } from '../map/mapOverlay'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { chooseObject, chosenObject, letGoOfHidden } from './chosenObject'
import { placedAt, usualFields } from './mapObject'
import { mapObjects } from './mapObjectStore'

test('a chosen marker goes from the map when it is hidden, and shows again when it is opened after that', async () => {
  await openPreferences(memoryStorage())
  // The cast is enough because the functions under test touch only `life` and `selection`.
  const home = { life: new PageLife(), selection: new MapSelection() } as HomeMap
  letGoOfHidden(home)
  const place = placedAt({ type: 'Point', coordinates: [118.1, 24.5] })
  const marker = await mapObjects.add({
    ...usualFields,
    ...place,
    id: 'a',
    objectType: 'marker',
    title: '北礁',
    style: {},
  })
  chooseObject(home, marker)
  await mapObjects.change('a', { title: '南礁' })
  expect(chosenObject(home)?.title).toBe('南礁')
  await mapObjects.change('a', { style: { visibleOnMap: false } })
  expect(chosenObject(home)).toBeUndefined()

  // `marker` is the old copy from before the changes, but only its id is used.
  chooseObject(home, marker)
  // It was already hidden before this change, so the reaction leaves the selection alone.
  await mapObjects.change('a', { title: '东礁' })
  expect(chosenObject(home)?.title).toBe('东礁')
})
