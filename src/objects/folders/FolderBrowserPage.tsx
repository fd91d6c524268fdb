/*
 * Shows one level of the folder tree at a time: the sub-folders, objects and tracks that the model
 * lists as rows, under a path that leads back up. FolderBrowserModel holds the present folder, the
 * kind filter and the rows; the components here read it and hand taps back to it. Until the model
 * is ready, a load view stands in place of the rows. The components are observers, so they render
 * again when what they have read from the model changes.
 */
import { FolderPlus, ListChecks } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { Page } from '../../common/controls/Page'
import { LongList } from '../../common/loading/LongList'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import type { OwnKind } from '../pages'
import { CloudButtons, CloudHint, CloudProgress } from '../sync/CloudButtons'
import { cloudSync } from '../sync/cloudSync'
import { TrackRow } from '../tracks/TrackRow'
import { edgeSwipe } from './edgeSwipe'
import { type BrowserRow, FolderBrowserModel, ownKinds } from './FolderBrowserModel'
import styles from './FolderBrowserPage.module.css'
import { FolderRow } from './FolderRow'
import { createFolderNamed } from './folderActions'
import { ObjectRow } from './ObjectRow'
import { PathBar } from './PathBar'

type Props = { model: FolderBrowserModel }

/**
 * The swipe handlers sit on the div around Page, which stays when another folder gives Page a new
 * key. A swipe calls navigateUp, while the header's back button calls model.back. LoadView has
 * nothing to draw as its content, since the rows belong to the other branch.
 */
export const FolderBrowserPage = observer(({ kind }: { kind?: OwnKind }) => {
  const model = usePageModel(life => new FolderBrowserModel(life, kind))
  return (
    <div className={styles.browser} {...edgeSwipe(model.navigateUp)}>
      <Page
        // A page of its own for each folder, so that none begins scrolled down.
        key={model.currentFolder?.id}
        title={<PathBar trail={model.trail} show={model.show} />}
        onBack={model.back}
        actions={<CloudButtons />}
        pinned={<Tools model={model} />}
        footer={cloudSync.busy && <CloudProgress />}
      >
        {model.ready ? (
          <>
            <CloudHint />
            <Rows model={model} />
          </>
        ) : (
          <LoadView state={model.reading} shape="rows">
            {() => null}
          </LoadView>
        )}
      </Page>
    </div>
  )
})

/**
 * Several kinds can be chosen together, and an empty filter means that none is applied. At the top
 * there is no currentFolder, so a new folder gets no parent and the button for the contents page
 * is left out. That button also needs an object directly in the folder: one with 0 objects and 5
 * tracks doesn't get it, as the contents page lists objects only.
 */
const Tools = observer(({ model }: Props) => {
  const { currentFolder, kindFilter } = model
  const filtered = kindFilter.length > 0
  return (
    <div className={styles.tools}>
      <ChoiceChips>
        {ownKinds.map(({ kind, label }) => (
          <ChoiceChip
            key={kind}
            toggles
            chosen={kindFilter.includes(kind)}
            onChoose={() => model.toggleKind(kind)}
          >
            {label}
          </ChoiceChip>
        ))}
      </ChoiceChips>
      <div className={styles.buttons}>
        <button type="button" className={styles.tool} onClick={() => createFolderNamed(currentFolder)}>
          <FolderPlus />
          新建文件夹
        </button>
        {currentFolder && model.countsOf(currentFolder.id).objects > 0 && (
          <button
            type="button"
            className={styles.tool}
            disabled={filtered}
            onClick={() => model.openContents(currentFolder.id)}
          >
            <ListChecks />
            批量管理
          </button>
        )}
      </div>
    </div>
  )
})

const Rows = observer(({ model }: Props) => {
  const { rows, kindFilter } = model
  // Two causes need two texts: with a kind chosen, the folder may still hold things of other
  // kinds.
  if (rows.length === 0)
    return <EmptyView text={kindFilter.length > 0 ? '当前筛选暂无数据' : '当前目录暂无文件夹和数据'} />
  return (
    <div className={styles.rows}>
      <LongList items={rows}>{row => <Row key={row.id} row={row} model={model} />}</LongList>
    </div>
  )
})

/**
 * The last line takes whatever is neither object nor track to be a folder, so a further row type
 * needs a branch of its own before it.
 */
const Row = observer(({ row, model }: Props & { row: BrowserRow }) => {
  if (row.type === 'object') return <ObjectRow object={row.object} onOpen={() => model.open(row.id)} />
  if (row.type === 'track') return <TrackRow track={row.track} />
  return <FolderRow folder={row.place.folder} model={model} />
})
