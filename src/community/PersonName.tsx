import styles from './PersonName.module.css'

interface Props {
  name: string
  /** Who this is, in a word. */
  sign?: string | false
}

/** Anybody can choose a name that sounds like somebody else; the sign beside it comes from the server alone. */
export const PersonName = ({ name, sign }: Props) => (
  <strong className={styles.person}>
    <span className={styles.name}>{name}</span>
    {sign && <span className={styles.sign}>{sign}</span>}
  </strong>
)
