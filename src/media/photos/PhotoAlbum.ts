/*
 * Gives typed access to the native `PhotoAlbum` plugin. Its answers are `unknown` because they
 * come from outside TypeScript, so `phoneLibrary` passes each through a reader before using it.
 */
import { registerPlugin } from '@capacitor/core'

/** Part of the packaged app: `PhotoAlbum.java` says what each answer holds. */
export const PhotoAlbum = registerPlugin<{
  access(): Promise<unknown>
  askAccess(): Promise<unknown>
  albums(which: { withVideos?: boolean }): Promise<unknown>
  photos(which: { album?: string; offset: number; limit: number; withVideos?: boolean }): Promise<unknown>
  picture(wanted: { id: string; side: number }): Promise<unknown>
  original(wanted: { id: string }): Promise<unknown>
  save(picture: { name: string; type: string; data: string }): Promise<void>
}>('PhotoAlbum')
