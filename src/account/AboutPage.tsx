/*
 * Draws a page that introduces the app: a mission text, feature cards, a contact button and a
 * footer with legal links. It holds no state. What can differ between deployments is read from
 * deployment: the contact address, the filing number and whether the map data link shows.
 * AboutPage may use AboutFooter although that constant is declared below it, because the name is
 * only looked up when the page renders, after the module has loaded.
 */
import { BookOpen, type LucideIcon, Mail, Satellite, Users, Waves } from 'lucide-react'
import { AboutHeader } from '../common/art/Brand'
import { SectionHeading, SoftCard } from '../common/controls/cards'
import { Page } from '../common/controls/Page'
import { deployment } from '../platform/deployment'
import { launchExternalUrl } from '../platform/outsideApps'
import styles from './AboutPage.module.css'
import { openMapData, openPrivacyPolicy, openUserAgreement } from './legal'

/**
 * Cards appear in this order. The title is also React's key, so no two entries may share one.
 */
const features: [icon: LucideIcon, title: string, text: string][] = [
  [Satellite, '卫星地图', '多图层查看水域与周边环境'],
  [Waves, '水域详情', '聚合位置、天气与鱼情信息'],
  [BookOpen, '鱼种图鉴', '查看鱼种属性与垂钓技巧'],
  [Users, '渔获社区', '浏览分享、互动与经验沉淀'],
]

/**
 * The subject holds Chinese characters, which a mailto address can carry only percent-encoded.
 */
const openFeedbackMail = () =>
  launchExternalUrl(`mailto:${deployment.contactMail}?subject=${encodeURIComponent('来自Ostrelle的反馈')}`)

export const AboutPage = () => (
  <Page title="关于我们">
    <AboutHeader />
    <SectionHeading title="我们的使命" />
    <SoftCard className={styles.mission}>
      我们专注服务真实垂钓场景，围绕“找水域、看详情、做决策、记渔获”打造一体化体验。通过卫星底图、位置服务、鱼情信息与钓友内容，帮助你更快找到目标水域并提升出钓效率。
    </SoftCard>
    <SectionHeading title="核心功能" />
    <div className={styles.features}>
      {features.map(([Icon, title, text]) => (
        <SoftCard key={title} className={styles.feature}>
          <span className={styles.icon}>
            <Icon />
          </span>
          <div>
            <h3>{title}</h3>
            <p>{text}</p>
          </div>
        </SoftCard>
      ))}
    </div>
    <SectionHeading title="联系我们" />
    <button type="button" className={styles.contact} onClick={openFeedbackMail}>
      <Mail />
      <span>商务合作与反馈</span>
      <small>{deployment.contactMail}</small>
    </button>
    <AboutFooter />
  </Page>
)

/**
 * Without a filing number the whole paragraph goes, label included.
 */
const AboutFooter = () => (
  <footer className={styles.footer}>
    <div className={styles.links}>
      <button type="button" onClick={openUserAgreement}>
        用户协议
      </button>
      <button type="button" onClick={openPrivacyPolicy}>
        隐私政策
      </button>
      {deployment.ownServer && (
        <button type="button" onClick={openMapData}>
          地图数据来源
        </button>
      )}
    </div>
    {deployment.filingNumber && <p>备案号：{deployment.filingNumber}</p>}
  </footer>
)
