import { Search, X } from 'lucide-react'
import { AppTextField } from './AppTextField'
import styles from './SearchField.module.css'

interface Props {
  value: string
  hintText: string
  onChanged: (text: string) => void
  onSubmitted?: (text: string) => void
  autoFocus?: boolean
}

/** What is typed into it filters or finds; a tap on its end empties it. */
export const SearchField = ({ value, onChanged, ...field }: Props) => (
  <AppTextField
    {...field}
    className={styles.field}
    inputMode="search"
    value={value}
    onChanged={onChanged}
    leading={<Search className={styles.icon} />}
    trailing={
      value !== '' && (
        <button type="button" className={styles.clear} aria-label="清除" onClick={() => onChanged('')}>
          <X className={styles.icon} />
        </button>
      )
    }
  />
)
