import { ChevronRight, FileText, Info, type LucideIcon, Settings, ShieldCheck } from 'lucide-react'
import { pushRoute } from '../../navigation/stack'
import { openPrivacyPolicy, openUserAgreement } from '../legal'
import styles from './Services.module.css'

interface Service {
  title: string
  subtitle: string
  icon: LucideIcon
  open: () => void
}

const services: Service[] = [
  { title: '设置', subtitle: '通知、账号与偏好', icon: Settings, open: () => void pushRoute('/settings') },
  { title: '关于我们', subtitle: '版本信息与联系方式', icon: Info, open: () => void pushRoute('/about') },
  { title: '用户协议', subtitle: '使用条款说明', icon: FileText, open: openUserAgreement },
  { title: '隐私政策', subtitle: '数据与隐私说明', icon: ShieldCheck, open: openPrivacyPolicy },
]

export const Services = () => (
  <div className={styles.card}>
    {services.map(({ title, subtitle, icon: Icon, open }) => (
      <button key={title} type="button" className={styles.entry} onClick={open}>
        <span className={styles.icon}>
          <Icon />
        </span>
        <span className={styles.texts}>
          <span className={styles.title}>{title}</span>
          <span className={styles.subtitle}>{subtitle}</span>
        </span>
        <ChevronRight className={styles.forward} />
      </button>
    ))}
  </div>
)
