/*
 * Draws the user's own catches as rows or as tiles of three, below a card about the species if the
 * page is for one. The state lives in CatchRecordsModel, which the switches change and the
 * observer components follow. A tap on a record opens it, and holding it brings up the menu to
 * edit or delete.
 */
import { ArrowDownUp } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { CardHeading } from '../../common/controls/cards'
import { PicturePage } from '../../common/controls/PicturePage'
import { LoadingShapes } from '../../common/loading/LoadingShapes'
import { LongList } from '../../common/loading/LongList'
import { PagedFrame } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { FirstCatchButton } from '../FirstCatchButton'
import type { RecordFilter } from './api'
import { CatchRecordsModel } from './CatchRecordsModel'
import styles from './CatchRecordsPage.module.css'
import { RecordRow, RecordTile } from './recordItems'
import { SpeciesRecordCard } from './SpeciesRecordCard'

/**
 * The filter's fields decide what is fetched. The name is only for the title and is split off
 * before the model gets the rest.
 */
interface Props extends RecordFilter {
  /** The species, or what the page is to be called. */
  fishName?: string
}

/** The user's own catches: all, of a species, of a spot or of this month. */
export const CatchRecordsPage = observer(({ fishName, ...filter }: Props) => {
  const model = usePageModel(life => new CatchRecordsModel(life, filter))
  const { records, species } = model
  // Callers may pass something other than a species here, as the footprints page does with a
  // spot's address.
  const title = fishName ?? '渔获记录'
  // Else the card of the species would push down the records that are already being read.
  if (species.status === 'loading') {
    // The model exists by now, so the records are already being fetched behind these shapes.
    // Without a fishId the species rests and this branch is passed over.
    return (
      <PicturePage title={title}>
        <LoadingShapes shape="rows" />
      </PicturePage>
    )
  }
  // The species card needs a first catch, so a species not caught yet shows just the list. Rows
  // leave out the species name when a fishId is set, since it would be the same in each.
  return (
    <PicturePage title={title} onRefresh={model.loads.refresh}>
      {species.value?.firstCatch && <SpeciesRecordCard fishId={filter.fishId} shown={species.value} />}
      <CardHeading title="钓获记录" trailing={<Switches model={model} />} />
      <PagedFrame
        list={records}
        empty="暂无钓获记录"
        emptyHint={<FirstCatchButton label="记录渔获" />}
        end="没有更多了"
      >
        {model.layout === 'list' ? <Rows model={model} named={!filter.fishId} /> : <Tiles model={model} />}
      </PagedFrame>
    </PicturePage>
  )
})

/**
 * The labels tell the order and layout in force, not what a press leads to. The handlers are
 * passed without their object, so they depend on the model's methods being bound.
 */
const Switches = observer(({ model }: { model: CatchRecordsModel }) => (
  <span className={styles.switches}>
    <button type="button" className={styles.switch} aria-label="排序" onClick={model.changeOrder}>
      {model.order === 'time' ? '时间' : '重量'}
      <ArrowDownUp />
    </button>
    <button type="button" className={styles.switch} aria-label="显示方式" onClick={model.changeLayout}>
      {model.layout === 'list' ? '列表' : '大图'}
    </button>
  </span>
))

const Rows = observer(({ model, named }: { model: CatchRecordsModel; named: boolean }) => (
  <div className={styles.rows}>
    <LongList items={model.records.items}>
      {record => (
        <RecordRow
          key={record.id}
          record={record}
          named={named}
          onOpen={() => model.open(record)}
          onHeld={() => void model.showActions(record)}
        />
      )}
    </LongList>
  </div>
))

/**
 * LongList counts rows here, not records. A row is keyed by its first record, so a deletion can
 * change the keys after it: without 2, the rows 1 2 3 and 4 5 6 become 1 3 4 and 5 6, and the
 * second key goes from 4 to 5.
 */
const Tiles = observer(({ model }: { model: CatchRecordsModel }) => (
  <div className={styles.tiles}>
    <LongList items={model.rowsOfThree}>
      {row => (
        <div key={row[0]?.id} className={styles.tileRow}>
          {row.map(record => (
            <RecordTile
              key={record.id}
              record={record}
              onOpen={() => model.open(record)}
              onHeld={() => void model.showActions(record)}
            />
          ))}
        </div>
      )}
    </LongList>
  </div>
))
