/*
 * Draws the inputs for the correction type that the model has chosen, one for each entry of its
 * `fields`. It keeps no text itself: values come from the model by field key, and edits go back
 * there, which redraws the observer. A field with `choices` opens an action sheet whatever its
 * `input` says; dates and times use the browser's own pickers; the rest is a line of text.
 */
import { ChevronDown } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { Fragment } from 'react'
import { AppTextField } from '../../common/controls/AppTextField'
import { showActionSheet } from '../../common/popups/dialogs'
import styles from './CorrectionFields.module.css'
import type { PlaceFeedbackModel } from './PlaceFeedbackModel'

/** What the chosen type of correction asks for. */
export const CorrectionFields = observer(({ model }: { model: PlaceFeedbackModel }) => (
  <div className={styles.fields}>
    {model.type.fields.map(({ key, heading, label, hint, example, input, choices }) => {
      // Empty for a field nobody has filled in, never undefined, so the inputs stay controlled and
      // the hint shows in its place.
      const value = model.told(key)
      // A choice is stored as the very words on the sheet: picking '正常' for `waterLevel` keeps
      // '正常', which is also what the button then shows.
      const change = (text: string) => model.change(key, text)
      return (
        <Fragment key={key}>
          {heading && <h3 className={styles.heading}>{heading}</h3>}
          <div className={styles.field}>
            <p>{label}</p>
            {choices ? (
              <button
                type="button"
                className={styles.choice}
                aria-label={label}
                onClick={() =>
                  showActionSheet(
                    choices.map(choice => ({ label: choice, onPressed: () => change(choice) })),
                    { title: '请选择' },
                  )
                }
              >
                {value || <span className={styles.hint}>{hint}</span>}
                <ChevronDown />
              </button>
            ) : input === 'date' || input === 'time' ? (
              <span className={styles.when}>
                <input
                  type={input}
                  className={styles.moment}
                  aria-label={label}
                  min={input === 'date' ? '2000-01-01' : undefined}
                  max={input === 'date' ? '2100-01-01' : undefined}
                  value={value}
                  onChange={event => change(event.currentTarget.value)}
                />
                {!value && hint && <span className={styles.hint}>{hint}</span>}
              </span>
            ) : (
              <AppTextField
                label={label}
                hintText={hint}
                inputMode={input === 'phone' ? 'tel' : 'text'}
                value={value}
                onChanged={change}
              />
            )}
            {example && <small className={styles.example}>{example}</small>}
          </div>
        </Fragment>
      )
    })}
  </div>
))
