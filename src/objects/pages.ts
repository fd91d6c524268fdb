import type { Wgs84 } from '../base/coordinates'
import type { FormDraft } from '../media/FormDraft'
import { page } from '../navigation/page'
import type { FolderOption } from '../store/folderStore'
import type { MapObject } from './mapObject'
import type { MarkerDraft } from './markers/markerDrafts'
import type { DrawnMarker } from './markers/markerFeature'
import type { MarkerStyle } from './markers/markerStyle'
import type { MeasureKind } from './measure/measureMath'

/** Closes once the marker is stored, and gives it back. */
export const markerEditorPage = page<{ form: FormDraft<MarkerDraft> }>(() =>
  import('./markers/MarkerEditorPage').then(file => file.MarkerEditorPage),
).returns<MapObject>()

export interface MarkerStyleProps {
  look: MarkerStyle
  /** The marker as it lies on the map, for the live picture. */
  marker: DrawnMarker
  onChanged(look: MarkerStyle): void
}

/** "图标配置"; gives whether the new look is wanted. */
export const markerStylePage = page<MarkerStyleProps>(() =>
  import('./markers/MarkerStylePage').then(file => file.MarkerStylePage),
).returns<true>()

/** Gives the key of the chosen kind. */
export const markerKindPage = page<{ look: MarkerStyle }>(() =>
  import('./markers/MarkerKindPage').then(file => file.MarkerKindPage),
).returns<string>()

export interface FolderChoiceProps {
  /** "选择文件夹", when missing. */
  title?: string
  folders: readonly FolderOption[]
  /** The folder that is marked as the present one. */
  current?: string
}

/** Gives the id of the folder that the user taps. */
export const folderChoicePage = page<FolderChoiceProps>(() =>
  import('./folders/FolderChoicePage').then(file => file.FolderChoicePage),
).returns<string>()

/** What has just been drawn, and at which zoom. */
interface Drawn {
  kind: MeasureKind
  points: readonly Wgs84[]
  zoom: number
}

/** For a measurement that is there, with its shape as it is unless that has been drawn anew, or for a new one. */
export type MeasurePropertiesProps =
  { measurement: MapObject; drawn?: Drawn } | { measurement?: undefined; drawn: Drawn }

/** Closes once the measurement is stored, and gives it back. */
export const measurePropertiesPage = page<MeasurePropertiesProps>(() =>
  import('./measure/MeasurePropertiesPage').then(file => file.MeasurePropertiesPage),
).returns<MapObject>()

/** The kinds of what the user keeps in folders. */
export type OwnKind = 'marker' | 'measure' | 'track'

/** All folders; a kind lists what there is of it in all of them. Gives the id of an object to show on the map. */
export const folderBrowserPage = page<{ kind?: OwnKind }>(() =>
  import('./folders/FolderBrowserPage').then(file => file.FolderBrowserPage),
).returns<string>()

/** What lies in one folder, to move or delete many together. Gives the same. */
export const folderContentsPage = page<{ folderId: string }>(() =>
  import('./folders/FolderContentsPage').then(file => file.FolderContentsPage),
).returns<string>()
