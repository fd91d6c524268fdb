/*
 * Offers each marker form and drawing that was left unsaved, with one button to go on and one to
 * give it up. The entries come from `unsaved`, which leaves out those that have changed or gone
 * since they were offered. `Line` asks before it discards; what going on and giving up mean is
 * handed in for each kind.
 */
import { observer } from 'mobx-react-lite'
import { askQuestion } from '../../common/popups/dialogs'
import { homeMap } from '../../map/homeMap'
import { openMarkerEditor, openMarkerForm } from '../markers/openMarkerEditor'
import { MeasureController } from '../measure/MeasureController'
import { toolNames } from '../measure/measureRecord'
import { unsavedDrawings } from '../measure/unsavedDrawing'
import styles from './UnsavedForms.module.css'
import { unsaved } from './unsaved'

/** A line on the map for each; a tool that has the map for itself comes first. */
export const UnsavedForms = observer(() => {
  // The entries stay in `unsaved` meanwhile, so the lines can come back afterwards.
  if (homeMap.isInUse) return null
  return (
    <div className={styles.lines}>
      {unsaved.markers.map(left => (
        <Line
          key={left.id}
          name={`“${left.title || left.marker?.title || '新标记'}”${left.marker ? '的修改' : ''}`}
          goOn={() => openMarkerEditor(left)}
          giveUp={async () => (await openMarkerForm(left)).forget()}
        />
      ))}
      {unsaved.drawings.map(left => (
        <Line
          key={left.id}
          name={`“${toolNames[left.kind]}”画的点`}
          goOn={() => homeMap.go(home => home.overlay(MeasureController).goOn(left))}
          giveUp={() => unsavedDrawings.remove(left.id)}
        />
      ))}
    </div>
  )
})

interface LineProps {
  /**
   * Begins two sentences, the line's own and the warning in the question, so it must read well
   * before both.
   */
  name: string
  goOn: () => unknown
  giveUp: () => unknown
}

function Line({ name, goOn, giveUp }: LineProps) {
  const discard = async () => {
    const question = { title: '放弃未保存的内容', content: `${name}将无法找回。`, destructive: true }
    // `giveUp` runs only after a yes; any other answer leaves the entry as it is.
    if (await askQuestion({ ...question, confirm: '放弃', cancel: '保留' })) await giveUp()
  }
  return (
    <section className={styles.line}>
      <p>{name}还没有保存</p>
      <button type="button" onClick={goOn}>
        继续
      </button>
      <button type="button" className={styles.quiet} onClick={discard}>
        放弃
      </button>
    </section>
  )
}
