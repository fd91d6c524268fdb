import { AboutHeader, BrandView, HaloLogo } from '../../common/art/Brand'
import { SplashView } from '../../common/art/SplashView'
import { TabIcon } from '../../common/art/TabIcon'
import { mainTabs } from '../main/mainTabs'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

export function BrandSamples() {
  return (
    <>
      <Sample name="BrandView, AboutHeader, HaloLogo">
        <BrandView />
        <AboutHeader />
        <HaloLogo />
      </Sample>
      <Sample name="SplashView">
        <div className={styles.splash}>
          <SplashView />
        </div>
      </Sample>
      <Sample name="TabIcon">
        <div className={styles.tabs}>
          {mainTabs.map(tab => (
            <TabIcon key={tab} tab={tab} active={false} />
          ))}
        </div>
        <div className={`${styles.tabs} ${styles.chosen}`}>
          {mainTabs.map(tab => (
            <TabIcon key={tab} tab={tab} active />
          ))}
        </div>
      </Sample>
    </>
  )
}
