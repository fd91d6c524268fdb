/*
 * Building blocks for editing a marker or a measurement: a card for its folder, a slider for its
 * zoom levels and a switch with a label. None of them keeps the edited value; each shows what it
 * is given and reports a change through its callback, so the owner must pass the new value back in
 * for it to appear.
 */
import { Slider, Switch } from 'antd-mobile'
import { ChevronRight, Folder } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../common/controls/cards'
import { push } from '../navigation/stack'
import { type DefaultFolder, findLiveFolder, folderOptions } from '../store/folderStore'
import styles from './editorCards.module.css'
import { folderChoicePage } from './pages'
import { highestZoom, type ZoomRange } from './storedStyle'

interface FolderCardProps {
  kind: DefaultFolder
  hint?: string
  folderId?: string
  onChosen: (folderId: string) => void
}

/** Lets the user choose the folder of a marker or a measurement. */
export const FolderCard = observer(({ kind, hint, folderId, onChosen }: FolderCardProps) => {
  // Leaving the choice page without a folder gives nothing, and the old folder stays.
  const choose = async () => {
    const chosen = await push(folderChoicePage, { folders: folderOptions(kind), current: folderId })
    if (chosen) onChosen(chosen)
  }
  return (
    <SoftCard title="归档文件夹">
      {hint && <p className={styles.hint}>{hint}</p>}
      <button type="button" className={styles.folder} onClick={choose}>
        <Folder />
        <span>{folderName(folderId)}</span>
        <ChevronRight />
      </button>
    </SoftCard>
  )
})

/**
 * Tells two gaps apart: no id at all means that there is no folder to use, while an id that
 * `findLiveFolder` does not know is shown as a folder still in the cloud.
 */
export const folderName = (id?: string) =>
  id === undefined ? '当前没有可用文件夹' : (findLiveFolder(id)?.name ?? '还在云端的文件夹')

/** The zoom levels between which something is seen on the map. */
export const ZoomRangeSlider = ({
  range: { minDisplayZoom, maxDisplayZoom },
  onChanged,
}: {
  range: ZoomRange
  onChanged: (range: ZoomRange) => void
}) => (
  <div>
    <p className={styles.zooms}>
      显示层级范围: {minDisplayZoom.toFixed(1)} ~ {maxDisplayZoom.toFixed(1)}
    </p>
    <Slider
      aria-label="显示层级"
      range
      min={0}
      max={highestZoom}
      step={0.5}
      value={[minDisplayZoom, maxDisplayZoom]}
      onChange={zooms => {
        // With `range` set the slider reports both ends, but its type also allows a single number,
        // hence the cast. Ends at 8 and 12.5 are shown as 8.0 ~ 12.5.
        const [from, to] = zooms as [number, number]
        onChanged({ minDisplayZoom: from, maxDisplayZoom: to })
      }}
    />
  </div>
)

interface ChoiceProps {
  title: string
  hint?: string
  on: boolean
  onChanged: (on: boolean) => void
}

/**
 * The visible title is not tied to the switch, so the switch carries it again as its label.
 */
export const Choice = ({ title, hint, on, onChanged }: ChoiceProps) => (
  <div className={styles.choice}>
    <div>
      {title}
      {hint && <p>{hint}</p>}
    </div>
    <Switch checked={on} onChange={onChanged} aria-label={title} />
  </div>
)
