/*
 * Names the toolbox page without loading its code yet.
 */
import { page } from '../../navigation/page'

export const toolboxPage = page(() => import('./ToolboxPage').then(file => file.ToolboxPage))
