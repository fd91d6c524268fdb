/*
 * Shows the toolbox: one featured tool on top, then the groups from `toolGroups` as headed rows of
 * tiles. Card and tiles pass their tool to the same `open`, which goes through `openTool`, so each
 * tap is reported before the tool runs. The tool gets the life of this page along.
 */
import { Fragment } from 'react'
import { SectionHeading } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { usePageLife } from '../../common/PageLife'
import { fishIdentify } from '../../fish/commands'
import { type Command, offeredOf } from '../../navigation/command'
import { FeaturedToolCard } from './FeaturedToolCard'
import styles from './ToolboxPage.module.css'
import { openTool, toolGroups } from './tools'

/** A tab of the main screen has no way back. */
export function ToolboxPage({ inTab = false }: { inTab?: boolean }) {
  const life = usePageLife()
  const open = (tool: Command) => openTool(tool, { life })
  return (
    <Page title="工具箱" showBack={!inTab}>
      <FeaturedToolCard tool={fishIdentify} promise="AI智能识别种类与习性" onOpen={open} />
      {toolGroups.map(({ title, tools }) => (
        <Fragment key={title}>
          <SectionHeading title={title} />
          <div className={styles.tools}>
            {offeredOf(tools).map(tool => (
              <ToolTile key={tool.kind} tool={tool} onOpen={open} />
            ))}
          </div>
        </Fragment>
      ))}
    </Page>
  )
}

function ToolTile({ tool, onOpen }: { tool: Command; onOpen: (tool: Command) => void }) {
  // Needs the capital letter: JSX would take a lowercase name for an HTML tag.
  const Icon = tool.icon
  return (
    <button type="button" className={styles.tile} onClick={() => onOpen(tool)}>
      <span className={styles.icon} style={{ color: tool.colour }}>
        <Icon />
      </span>
      <span className={styles.label}>{tool.title}</span>
    </button>
  )
}
