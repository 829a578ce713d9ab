import type { ReactNode } from "react";
import { AddIcon, RemoveIcon } from "#ui/components/icons/named-icons.tsx";
import { Button, Div } from "#ui/elements/elements.ts";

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
  addTooltip,
  onRemove,
  removeTooltip,
  className,
  children,
}: AddRemoveButtonsProps) => (
  <Div $flex={{ gap: "s" }} $className={["AddRemoveButtons", className]}>
    {children}
    {onRemove && (
      <Button aria-label={removeTooltip} $tooltip={removeTooltip} $onClick={onRemove}>
        <RemoveIcon />
      </Button>
    )}
    {onAdd && (
      <Button aria-label={addTooltip} $tooltip={addTooltip} $onClick={onAdd}>
        <AddIcon />
      </Button>
    )}
  </Div>
);
