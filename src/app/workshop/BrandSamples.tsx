/*
 * Shows the app's brand art in the workshop, each sample under the names of its components. The
 * splash view gets a box of its own from the style sheet, unlike the other samples.
 */
import { AboutHeader, BrandView, HaloLogo } from '../../common/art/Brand'
import { PhotoStrip } from '../../common/art/PhotoStrip'
import { SplashView } from '../../common/art/SplashView'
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
      <Sample name="PhotoStrip">
        <PhotoStrip />
      </Sample>
      <Sample name="SplashView">
        <div className={styles.splash}>
          <SplashView />
        </div>
      </Sample>
    </>
  )
}
