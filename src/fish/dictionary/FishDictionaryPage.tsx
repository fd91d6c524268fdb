/*
 * Draws the page of one species: a summary card, and below it a card whose body changes with the
 * chosen tab. The model owns details and tab, and the page redraws when either changes. Pulling to
 * refresh goes through the model's loads, which cover the details and, once created, the list of
 * catches.
 */
import { observer } from 'mobx-react-lite'
import type { ComponentType } from 'react'
import { Spaced } from '../../common/controls/cards'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { PicturePage } from '../../common/controls/PicturePage'
import { Tabs } from '../../common/controls/Tabs'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { FishDictionaryModel, type SpeciesTab, speciesTabs } from './FishDictionaryModel'
import styles from './FishDictionaryPage.module.css'
import { reportFishError } from './FishErrorReport'
import { FishingTips } from './FishingTips'
import { FishSummaryCard } from './FishSummaryCard'
import { Baits, SpeciesCatches, SpeciesProfile, type SpeciesProps } from './SpeciesTabs'

/**
 * Typed by SpeciesTab, so a new tab in speciesTabs does not compile until it has a body here.
 */
const bodies: Record<SpeciesTab, ComponentType<SpeciesProps>> = {
  property: SpeciesProfile,
  tips: FishingTips,
  bait: Baits,
  catch: SpeciesCatches,
}

/** All about one species. */
export const FishDictionaryPage = observer(({ fishId }: { fishId: string }) => {
  const model = usePageModel(life => new FishDictionaryModel(life, fishId))
  const { detail, selectedTab } = model
  // Needs its capital letter, or JSX would take it for an HTML tag. As the tabs have different
  // components, switching mounts a new one and drops the local state of the old.
  const Body = bodies[selectedTab]
  // The title stands in while the name is missing or empty, and reporting an error is offered once
  // there is an entry to report on.
  return (
    <PicturePage
      title={detail.value?.fishName || '鱼种详情'}
      actions={detail.value && <HeaderAction label="报错" onClick={() => reportFishError(fishId)} />}
      onRefresh={model.loads.refresh}
    >
      <LoadView state={detail}>
        {fish => (
          <Spaced gap={14}>
            <FishSummaryCard fish={fish} />
            <section className={styles.card}>
              <div className={styles.tabs}>
                <Tabs
                  tabs={speciesTabs}
                  chosen={selectedTab}
                  onChoose={model.select}
                  counts={{ catch: fish.fishCatchNum }}
                />
              </div>
              <div className={styles.body}>
                <Body fish={fish} model={model} />
              </div>
            </section>
          </Spaced>
        )}
      </LoadView>
    </PicturePage>
  )
})
