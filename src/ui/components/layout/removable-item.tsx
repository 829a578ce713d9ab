import type { ComponentProps, ReactNode } from "react";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Div } from "#ui/elements/elements.ts";

/** A line of a list from which the user can remove it. */
export const RemovableItem = ({
  icon,
  onRemove,
  children,
  "data-testid": testId,
  ...props
}: ComponentProps<typeof Div> & {
  /** The name of a material icon. */
  readonly icon?: string | undefined;
  readonly onRemove: () => void;
  readonly children?: ReactNode;
  readonly "data-testid"?: string | undefined;
}) => (
  <Div
    $flex={{ gap: "xs", verticalAlign: "center" }}
    $padding={{ vertical: "xs", horizontal: "s" }}
    $border={{ radius: "m" }}
    $backgroundColor="backgroundPrimary"
    {...props}
  >
    {icon && <Icon material={icon} />}
    <Div $flexChild>{children}</Div>
    <Icon material="delete" interactive $tooltip="Remove" data-testid={testId} onClick={onRemove} />
  </Div>
);
