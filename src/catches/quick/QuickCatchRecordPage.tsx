/*
 * Joins the guide text, the list of cards and the editing sheets into one page around a single
 * model. Photos picked in the footer go to the model, whose cards then appear in the list, and the
 * sheets share the editor that the cards open. The back button runs the model's leave, which may
 * ask first.
 */
import { BookOpen, Fish, type LucideIcon } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import type { PhotoInfo } from '../../media/photoInfo'
import { pushRoute } from '../../navigation/stack'
import { RichText } from '../../web/RichText'
import { CardSheets } from './CardSheets'
import { openGuideLink } from './guideLinks'
import { QuickCatchCard } from './QuickCatchCard'
import { QuickCatchRecordModel } from './QuickCatchRecordModel'
import styles from './QuickCatchRecordPage.module.css'

/** Closes with whether a catch was saved. */
export const QuickCatchRecordPage = observer(({ photos }: { photos?: readonly PhotoInfo[] }) => {
  // Creating the model already adds the given photos and starts the polling, both tied to this
  // page's life.
  const model = usePageModel(life => new QuickCatchRecordModel(life, photos))
  const { guide } = model
  // Leave and choosePhotos are handed over without their object, so they must stay bound to the
  // model.
  return (
    <Page
      title="快速记录渔获"
      onBack={model.leave}
      pinned={
        <nav className={styles.shortcuts}>
          <Shortcut title="我的渔获" icon={Fish} path="/my-catch" />
          <Shortcut title="鱼类百科" icon={BookOpen} path="/fish-bk" />
        </nav>
      }
      footer={<WideButton onClick={model.choosePhotos}>选择渔获</WideButton>}
      tellsHours
    >
      {guide.status === 'loading' && <div className={styles.guideToCome} />}
      {guide.value && (
        <div className={styles.guide}>
          <RichText note html={guide.value.content} onPath={openGuideLink} />
        </div>
      )}
      {model.cards.map(draft => (
        <QuickCatchCard key={draft.id} draft={draft} model={model} />
      ))}
      <CardSheets editor={model.editor} />
    </Page>
  )
})

/**
 * Renamed to Icon because JSX takes a lowercase tag for an HTML element.
 */
const Shortcut = ({ title, icon: Icon, path }: { title: string; icon: LucideIcon; path: string }) => (
  <button type="button" className={styles.shortcut} onClick={() => pushRoute(path)}>
    <Icon />
    {title}
  </button>
)
