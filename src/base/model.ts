import { type AnnotationsMap, makeAutoObservable } from 'mobx'

/**
 * Makes an object's fields observable and its methods actions, each bound to the object, so that any of them
 * can be handed over as it is: `onClick={model.save}`. What holds an instance of a class stays as it is and needs no
 * exception; plain objects, maps and functions that are not the model's own state do.
 */
export function makeModel<T extends object, Private extends PropertyKey = never>(
  target: T,
  except?: AnnotationsMap<T, NoInfer<Private>>,
): T {
  return makeAutoObservable<T, Private>(target, except, { autoBind: true })
}
