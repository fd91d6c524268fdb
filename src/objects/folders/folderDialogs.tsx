/*
 * Words the questions that the folder pages ask. Both dialogs for a name share one limit of
 * length.
 */
import { askQuestion, askText } from '../../common/popups/dialogs'
import { session } from '../../store/session'

const longestName = 24

export const askNewFolderName = (inFolder: boolean) =>
  askText({
    title: inFolder ? '新建子文件夹' : '新建文件夹',
    hintText: '输入文件夹名称',
    confirm: '创建',
    maxLength: longestName,
  })

export const askOtherFolderName = (present: string) =>
  askText({
    title: '重命名文件夹',
    hintText: '输入新的文件夹名称',
    confirm: '更新',
    initial: present,
    maxLength: longestName,
  })

/**
 * The sentence about other phones is added only for a user who is signed in at the moment of
 * asking.
 */
export const askToDeleteMany = (count: number) =>
  askQuestion({
    title: '批量删除对象',
    content: `确认删除已选中的 ${count} 条对象吗？${session.signedIn ? '同步后，其他手机上的也会删除。' : ''}`,
    confirm: '删除',
    destructive: true,
  })
