import { isProtected } from '../fish/fishDetail'
import { WarningNote } from '../fish/WarningNote'

/** Stands with the species of a catch that should not have been made; nothing for any other. */
export const ProtectedNote = ({ fish }: { fish: { protectedAnimal?: string } }) =>
  isProtected(fish) && <WarningNote>保护鱼类，请立即放流。这条渔获只有您自己能看到。</WarningNote>
