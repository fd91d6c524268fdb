import { Folder, House } from 'lucide-react'
import { Fragment, useState } from 'react'
import { BottomSheet } from '../../common/popups/BottomSheet'
import type { MapFolder } from '../../store/folderStore'
import { ItemRow } from './ItemRow'
import styles from './PathBar.module.css'

const top = '根目录'

interface PathBarProps {
  /** From the top down to the folder that is shown. */
  trail: readonly MapFolder[]
  show: (folderId: string | undefined) => void
}

/** A path that is too long for the bar shows its end, where the present folder stands. */
const showEnd = (bar: HTMLElement | null) => bar?.scrollTo({ left: bar.scrollWidth })

/** The way to the folder that is shown. Of a long one, the last two folders and a way to the others. */
export function PathBar({ trail, show }: PathBarProps) {
  const [choosing, setChoosing] = useState(false)
  const long = trail.length > 2
  const current = trail.at(-1)
  const jump = (folderId: string | undefined) => {
    setChoosing(false)
    show(folderId)
  }
  return (
    <nav className={styles.path} aria-label="文件夹路径" ref={showEnd}>
      {long ? (
        <Crumb name="..." label="跳转祖先目录" onTap={() => setChoosing(true)} />
      ) : (
        <Crumb name={top} current={!current} onTap={() => show(undefined)} />
      )}
      {trail.slice(-2).map(folder => (
        <Fragment key={folder.id}>
          <span>/</span>
          <Crumb name={folder.name} current={folder === current} onTap={() => show(folder.id)} />
        </Fragment>
      ))}
      <BottomSheet title="跳转祖先目录" visible={choosing} onClose={() => setChoosing(false)}>
        <div className={styles.ancestors}>
          <ItemRow icon={<House />} title={top} details={['返回顶层']} onOpen={() => jump(undefined)} />
          {trail.slice(0, -1).map(({ id, name }, index) => (
            <ItemRow
              key={id}
              icon={<Folder />}
              title={name}
              details={[[top, ...trail.slice(0, index + 1).map(each => each.name)].join(' / ')]}
              onOpen={() => jump(id)}
            />
          ))}
        </div>
      </BottomSheet>
    </nav>
  )
}

interface CrumbProps {
  name: string
  label?: string
  current?: boolean
  onTap: () => void
}

const Crumb = ({ name, label, current = false, onTap }: CrumbProps) => (
  <button
    type="button"
    className={styles.crumb}
    aria-label={label}
    aria-current={current ? 'location' : undefined}
    onClick={current ? undefined : onTap}
  >
    <span className={styles.name}>{name}</span>
  </button>
)
