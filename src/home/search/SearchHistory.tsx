/*
 * Lists the past searches kept by the page's model, or a short text when there are none. A tap on
 * an entry opens it again, the cross beside it removes that one, and the button in the heading
 * clears them all; the model does the work and the list redraws as an observer.
 */
import { Clock, Trash2, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { EmptyView } from '../../common/loading/loadStateViews'
import type { MapSearchModel } from './MapSearchModel'
import styles from './SearchHistory.module.css'

/**
 * The text of an entry is its React key, so the history must not hold the same text twice.
 */
export const SearchHistory = observer(({ model }: { model: MapSearchModel }) => {
  if (model.history.length === 0) return <EmptyView text="还没有搜索历史" />
  return (
    <>
      <div className={styles.heading}>
        <h2>历史记录</h2>
        <button type="button" className={styles.clear} onClick={() => model.clearSearchHistory()}>
          <Trash2 />
          清空
        </button>
      </div>
      <div className={styles.entries}>
        {model.history.map(entry => (
          <span key={entry} className={styles.entry}>
            <button type="button" className={styles.open} onClick={() => model.openSearchHistoryEntry(entry)}>
              <Clock />
              <span>{entry}</span>
            </button>
            <button
              type="button"
              className={styles.remove}
              aria-label={`删除${entry}`}
              onClick={() => model.removeFromHistory(entry)}
            >
              <X />
            </button>
          </span>
        ))}
      </div>
    </>
  )
})
