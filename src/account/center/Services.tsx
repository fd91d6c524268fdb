/*
 * Lists the ways to the ticket form, the settings, the page about the app and the two legal
 * documents, drawn as rows of one card. The first three push a route, the others open a document.
 */
import { FileText, Info, LifeBuoy, Settings, ShieldCheck } from 'lucide-react'
import { pushRoute } from '../../navigation/stack'
import { openPrivacyPolicy, openUserAgreement } from '../legal'
import { SettingsCard, SettingsRow } from '../SettingsRows'

/**
 * Gives a handler instead of navigating at once; otherwise the routes would be pushed while the
 * list below is being built.
 */
const open = (path: string) => () => void pushRoute(path)

const services = [
  {
    title: '提交工单',
    subtitle: '问题反馈与进度追踪',
    icon: LifeBuoy,
    onTap: open('/ticket/create'),
  },
  { title: '设置', subtitle: '通知、账号与偏好', icon: Settings, onTap: open('/settings') },
  { title: '关于我们', subtitle: '版本信息与联系方式', icon: Info, onTap: open('/about') },
  { title: '用户协议', subtitle: '使用条款说明', icon: FileText, onTap: openUserAgreement },
  { title: '隐私政策', subtitle: '数据与隐私说明', icon: ShieldCheck, onTap: openPrivacyPolicy },
]

export const Services = () => (
  <SettingsCard>
    {services.map(service => (
      <SettingsRow key={service.title} tile {...service} />
    ))}
  </SettingsCard>
)
