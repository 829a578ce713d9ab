import { createContext, use } from "react";
import { noop } from "#core/utilities/values/defined.ts";

type SelectDetails = {
  /** The height of an option, in pixels. */
  readonly rowHeight: number;
  /** The next change is made with the pointer. */
  readonly notifyMouseTrigger: () => void;
};

/** The state of a select that its parts know. */
export const SelectContext = createContext<SelectDetails>({
  rowHeight: 32,
  notifyMouseTrigger: noop,
});

export const useSelectContext = () => use(SelectContext);
