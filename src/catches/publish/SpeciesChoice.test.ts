/*
 * Runs SpeciesChoice against a small observable form and a recogniser that answers only when a
 * test says so. Each test changes the photos or the species, then releases an answer, and checks
 * what is offered and what the draft holds. This makes it possible to change the form while a
 * request is still out.
 */
import 'fake-indexeddb/auto'
import { observable, runInAction } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import type { CaughtFish } from '../../fish/fishEntries'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import type { RecognisedFish } from '../api'
import { type CatchDraft, newDraft } from '../drafts/catchDraft'
import { changedDraft } from '../drafts/changedDraft'
import { SpeciesChoice } from './SpeciesChoice'

/**
 * vi.mock is moved above the imports, so its factory can only use a list that is hoisted as well.
 */
const answers = vi.hoisted(() => [] as ((found: RecognisedFish[]) => void)[])
// The stub ignores the abort signal, so an answer can still arrive after its request was
// cancelled.
vi.mock('../api', () => ({ recogniseCatch: () => new Promise(resolve => answers.push(resolve)) }))

beforeEach(() => openPreferences(memoryStorage()))

const fish = (fishId: string, fishLength: number, fishWeight: number): CaughtFish => ({
  fishId,
  fishName: fishId,
  fishImage: '',
  fishLength,
  fishWeight,
})
const carp = fish('carp', 42, 1.1)
const bream = fish('bream', 28, 0.4)

function open() {
  // Observable, because SpeciesChoice acts through reactions on the draft and the photos.
  const form = observable({
    draft: newDraft(),
    photos: { references: ['local://1'] } as unknown as AttachedPhotos,
    change(changes: Partial<CatchDraft>) {
      runInAction(() => {
        // Uses the real changedDraft, so the rules for measures are tested along with the choice.
        form.draft = changedDraft(form.draft, changes)
      })
    },
  })
  const arrive = (...references: string[]) =>
    runInAction(() => {
      form.photos = { references } as unknown as AttachedPhotos
    })
  return { form, arrive, species: new SpeciesChoice(new PageLife(), form) }
}

/**
 * Answers the newest request. Without isClear, it is left to isProtected whether the fish may be
 * chosen. The wait lets the promise callbacks finish before anything is checked.
 */
const answer = async (found: CaughtFish[], isClear?: boolean) => {
  answers.pop()?.(found.map(fish => ({ fish, isClear })))
  await new Promise(setImmediate)
}

test('the first photo names the species as soon as it is up, but never against the user', async () => {
  const { form, arrive, species } = open()
  // The first photo has only a local address, so nothing has been asked yet.
  expect(answers).toHaveLength(0)
  arrive('https://a/1.jpg')
  await answer([])
  expect([species.recognition, form.draft.fish]).toEqual(['unknown', undefined])
  arrive('https://a/2.jpg')
  // Choosing while the request is out empties unknownPhoto, which cancels the request; the bream
  // that follows must change nothing.
  species.add(carp)
  await answer([bream])
  expect(form.draft).toMatchObject({ fish: carp, fishLength: 42 })
  arrive('https://a/3.jpg')
  expect(answers).toHaveLength(0)
})

test('what the photo leaves open is offered, and a protected fish is never chosen by itself', async () => {
  const { form, arrive, species } = open()
  arrive('https://a/1.jpg')
  await answer([bream, carp], false)
  expect([species.offered, form.draft.fish]).toEqual([[bream, carp], undefined])
  arrive('https://a/2.jpg')
  await answer([{ ...carp, protectedAnimal: '是' }])
  expect(form.draft.fish).toBeUndefined()
  arrive()
  expect([species.offered, species.recognition]).toEqual([[], 'none'])
})

test('a recognised species goes with its photo, one that the user chose stays', async () => {
  const { form, arrive, species } = open()
  arrive('https://a/1.jpg')
  arrive()
  // The photo was taken off before its answer came, so the answer is dropped.
  await answer([bream])
  expect([species.recognition, form.draft.fish]).toEqual(['none', undefined])
  arrive('https://a/2.jpg')
  await answer([carp])
  expect(form.draft).toMatchObject({ fish: carp, fishLength: 42 })
  arrive()
  expect(form.draft).toMatchObject({ fish: undefined, fishLength: undefined })
  arrive('https://a/3.jpg', 'https://a/4.jpg')
  await answer([carp])
  // The second photo moves up to first: the guessed carp goes and a new request starts for that
  // photo.
  arrive('https://a/4.jpg')
  await answer([bream])
  expect(form.draft.fish).toEqual(bream)
  // Choosing the species that was guessed already makes it the user's, so it outlives the photo.
  species.choose(bream)
  arrive()
  expect(form.draft.fish).toEqual(bream)
})

test('another species brings its own usual measures, and leaves those that the user took', () => {
  const { form, species } = open()
  species.add(carp)
  form.change({ fishLength: 56, fishLengthEs: false })
  species.add(bream)
  // The weight follows the length that was kept: 56 is twice the bream's usual 28, and 0.4 times 2
  // cubed is 3.2.
  expect(form.draft).toMatchObject({ fish: bream, fishLength: 56, fishWeight: 3.2 })
  form.change({ fishWeight: 2.9, fishWeightEs: false })
  species.add(carp)
  expect(form.draft).toMatchObject({ fish: carp, fishLength: 56, fishWeight: 2.9 })
})
