/*
 * Shows a map for picking a place and, below it, a panel that settles whether others may see it.
 * Both parts work on one model, which the page makes from its props and which holds the position,
 * the visibility and the search. The panel's buttons change that model, and its last one has the
 * model close the page with the result. While a search is open the panel is not drawn.
 */
import { CircleCheck, Circle as CircleIcon, Fish, Plus, Users } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { PageHeaderBar } from '../common/controls/PageHeaderBar'
import { WideButton } from '../common/controls/WideButton'
import { usePageModel } from '../common/PageLife'
import { LocationPrivacyModel, type LocationPrivacyProps } from './LocationPrivacyModel'
import styles from './LocationPrivacyPage.module.css'
import { PlacePickerMap } from './PlacePickerMap'

/** Closes with the chosen place. */
export const LocationPrivacyPage = observer((props: LocationPrivacyProps) => {
  const model = usePageModel(life => new LocationPrivacyModel(life, props))
  return (
    <div className={styles.page}>
      <PageHeaderBar title="位置与隐私" />
      <PlacePickerMap model={model} />
      {!model.searching && <Panel model={model} source={props.source} />}
    </div>
  )
})

type PanelProps = { model: LocationPrivacyModel } & Pick<LocationPrivacyProps, 'source'>

/**
 * The source changes nothing but the button's text: 'chatCreate' reads 确认, the other sources 下一步.
 * Without a picked place, confirming shows a toast and the page stays open.
 */
const Panel = observer(({ model, source }: PanelProps) => (
  <section className={styles.panel}>
    <h2>位置隐私设置</h2>
    <PrivacyOption
      title="共享位置"
      subtitle="分享钓点将有机会链接到更多的钓友"
      chosen={model.showLocation}
      onClick={() => model.setShowLocation(true)}
    >
      <span className={styles.badge}>
        <Fish />
        <Plus />
        <Users />
      </span>
    </PrivacyOption>
    <PrivacyOption
      title="隐藏位置"
      subtitle="不公开渔获位置"
      chosen={!model.showLocation}
      onClick={() => model.setShowLocation(false)}
    />
    <WideButton onClick={() => model.confirmPlace()}>
      {source === 'chatCreate' ? '确认' : '下一步'}
    </WideButton>
  </section>
))

interface PrivacyOptionProps {
  title: string
  subtitle: string
  /**
   * The panel passes showLocation to one option and its negation to the other, so exactly one of
   * the two is marked.
   */
  chosen: boolean
  onClick: () => void
  children?: ReactNode
}

function PrivacyOption({ title, subtitle, chosen, onClick, children }: PrivacyOptionProps) {
  return (
    <button type="button" className={styles.option} aria-pressed={chosen} onClick={onClick}>
      <span>
        <span className={styles.optionTitle}>
          {title}
          {children}
        </span>
        <span className={styles.optionSubtitle}>{subtitle}</span>
      </span>
      {chosen ? <CircleCheck className={styles.chosen} /> : <CircleIcon />}
    </button>
  )
}
