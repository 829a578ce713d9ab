/*
 * Draws the children it is given, then the remove button, then the add button. A button appears
 * only when its callback is passed, so a caller hides one by leaving out `onAdd` or `onRemove`,
 * and a tooltip without its callback has no effect.
 */
import type { ReactNode } from "react";
import { RoundAddButton, RoundRemoveButton } from "#ui/components/table/header-components.tsx";
import { Div } from "#ui/elements/elements.ts";

export type AddRemoveButtonsProps = {
  readonly onAdd?: (() => unknown) | undefined;
  readonly addTooltip?: string | undefined;
  readonly onRemove?: (() => unknown) | undefined;
  readonly removeTooltip?: string | undefined;
  readonly className?: string | undefined;
  readonly children?: ReactNode;
};

/** Floats in the corner of a list. */
export const AddRemoveButtons = ({
  onAdd,
  addTooltip = "Add",
  onRemove,
  removeTooltip = "Remove",
  className,
  children,
}: AddRemoveButtonsProps) => (
  <Div $flex={{ gap: "s" }} $className={["AddRemoveButtons", className]}>
    {children}
    {onRemove && <RoundRemoveButton label={removeTooltip} $onClick={onRemove} />}
    {onAdd && <RoundAddButton label={addTooltip} $onClick={onAdd} />}
  </Div>
);
