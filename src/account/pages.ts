/*
 * Names the account pages, each with a function that imports its component, so this module pulls
 * in no page code statically.
 */
import { page } from '../navigation/page'

export const loginPage = page(() => import('./login/LoginPage').then(file => file.LoginPage))
export const userCenterPage = page(() => import('./center/UserCenterPage').then(file => file.UserCenterPage))
export const settingsPage = page(() => import('./SettingsPage').then(file => file.SettingsPage))
export const aboutPage = page(() => import('./AboutPage').then(file => file.AboutPage))
/**
 * The result is what ProfileEditModel passes to life.close: true after a save.
 */
export const profileEditPage = page(() =>
  import('./profile/ProfileEditPage').then(file => file.ProfileEditPage),
).returns<boolean>()
export const accountRemovalPage = page(() =>
  import('./removal/AccountRemovalPage').then(file => file.AccountRemovalPage),
)
