/*
 * Shows the result of the running measurement and the buttons that act on it, all taken from the
 * MeasureController passed in as overlay. As an observer it renders again when a value it has read
 * changes, and it renders nothing while no kind is set. The buttons receive the controller's
 * methods as bare functions, so these must be bound to their controller.
 */
import { Check, Trash2, Undo2, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { TargetReticle } from '../../common/drawings/TargetReticle'
import type { MeasureController } from './MeasureController'
import styles from './MeasurePanel.module.css'
import { MeasureSign } from './MeasureSign'
import { formatDistanceShort, type MeasureKind, resultText } from './measureMath'
import { toolNames } from './measureRecord'

/** What has been measured so far, and what to do with it. */
export const MeasurePanel = observer(({ overlay: measuring }: { overlay: MeasureController }) => {
  // A nextLength of 0 is still shown, because the output tests for undefined and not for truth.
  const { kind, figures, style, nextLength } = measuring
  if (!kind) return null
  return (
    <section className={styles.panel} aria-label={toolNames[kind]}>
      <header className={styles.head}>
        <MeasureSign kind={kind} style={style} />
        <div>
          <h2>{toolNames[kind]}</h2>
          <output>
            {resultText(kind, figures)}
            {nextLength !== undefined && <span>到中心 {formatDistanceShort(nextLength)}</span>}
          </output>
          <p>{hintOf(kind, measuring)}</p>
        </div>
      </header>
      <div className={styles.controls}>
        <Control label="撤销" icon={<Undo2 />} onClick={measuring.undo} disabled={!measuring.canUndo} />
        <Control
          label="清空"
          icon={<Trash2 />}
          onClick={measuring.clear}
          disabled={measuring.points.length === 0}
        />
        <button
          type="button"
          className={styles.centre}
          aria-label="在地图中心添加点"
          onClick={measuring.addAtCross}
        >
          <TargetReticle colour="#19b7a7" />
        </button>
        <Control label="完成" icon={<Check />} onClick={measuring.save} disabled={!measuring.canSave} />
        <Control label="退出" icon={<X />} onClick={measuring.leave} />
      </div>
    </section>
  )
})

/**
 * The first match wins, so an edited area keeps its editing hint even when closed. Closing and
 * closed never hold together: a closed area has no next point that could snap to the first.
 */
function hintOf(kind: MeasureKind, { edited, closing, closed }: MeasureController): string {
  if (edited) return '编辑中'
  if (closing) return '已吸附起点，点击可自动闭合'
  if (closed) return '已闭合，点击完成可保存'
  return kind === 'area' ? '点击地图添加多边形顶点' : '点击地图添加测距点'
}

interface ControlProps {
  label: string
  icon: ReactNode
  onClick: () => void
  disabled?: boolean
}

const Control = ({ label, icon, ...button }: ControlProps) => (
  <button type="button" className={styles.control} {...button}>
    {icon}
    {label}
  </button>
)
