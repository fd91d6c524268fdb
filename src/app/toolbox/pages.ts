import { page } from '../../navigation/stack'

export const toolboxPage = page(() => import('./ToolboxPage').then(file => file.ToolboxPage))
