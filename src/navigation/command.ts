import type { LucideIcon } from 'lucide-react'
import type { Gcj02 } from '../base/coordinates'
import type { PageLife } from '../common/PageLife'

/** A tool, declared once by its feature; toolbox, long press and user centre offer it alike. */
export interface Command {
  /** Its name in the usage events. */
  kind: string
  title: string
  /** What it is called where it is offered for a place. */
  titleAtPlace?: string
  icon: LucideIcon
  colour: string
  /** Whether it is offered now; always, when missing. */
  offered?: () => boolean
  run: (start: CommandStart) => unknown
}

/** From where a command is started. */
export interface CommandStart {
  /** Of the page that offers it. */
  life: PageLife
  /** The place that it is started for; without one, it is where the user is. */
  place?: {
    position: Gcj02
    name?: string
    address?: string
    /** The map just stood there; nobody has pointed at it. */
    isMapMiddle?: boolean
  }
}

export const offeredOf = (commands: readonly Command[]) =>
  commands.filter(({ offered }) => offered?.() ?? true)
