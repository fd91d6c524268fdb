import { useAppVersion } from '../../net/appInfo'
import styles from './Brand.module.css'
import logo from './logo.svg'
import { Wordmark } from './Wordmark'

export function Logo({ className = '' }: { className?: string }) {
  return <img className={`${styles.logo} ${className}`} src={logo} alt="" draggable={false} />
}

/** Name and picture at the top of the login page. */
export function BrandView() {
  return (
    <div className={styles.brand}>
      <Logo />
      <h1 className={styles.name}>
        <Wordmark className={styles.scaledName} />
      </h1>
      <p className={styles.slogan}>掌握钓点，把握鱼情</p>
    </div>
  )
}

/** The top of the about page. Its texts keep their size, whatever the user has chosen. */
export function AboutHeader() {
  const { version } = useAppVersion()
  return (
    <div className={styles.brand}>
      <Logo />
      <h1 className={styles.name}>
        <Wordmark className={styles.plainName} />
      </h1>
      <p className={styles.version}>v{version}</p>
      <p className={styles.purpose}>钓鱼地图与水域服务平台</p>
    </div>
  )
}

/** Welcomes a new user. */
export function HaloLogo() {
  return (
    <div className={styles.halo}>
      <Logo className={styles.large} />
    </div>
  )
}
