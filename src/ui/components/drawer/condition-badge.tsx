import type { ReactNode } from "react";
import { Badge, type BadgeProps } from "#ui/components/indicators/badge.tsx";
import type { ColorName } from "#ui/elements/colors.ts";
import { P } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";

export type Condition = {
  readonly type: string;
  /** "True", "False" or "Unknown". */
  readonly status: string;
  readonly message?: string | undefined;
  readonly lastTransitionTime?: string | undefined;
};

const colors: Readonly<Record<string, ColorName>> = {
  Available: "success",
  Accepted: "success",
  Ready: "success",
  Progressing: "notice",
  Programmed: "success",
  ResolvedRefs: "success",
  Reconciled: "success",
  ReplicaFailure: "critical",
};

export const ConditionTooltipContent = ({ condition }: { readonly condition: Condition }) => (
  <>
    <P>{condition.message}</P>
    {condition.lastTransitionTime && <P>Last transition time: {condition.lastTransitionTime}</P>}
  </>
);

/** A condition from the status of an object. One that does not hold looks disabled. */
export const ConditionBadge = ({
  condition,
  label,
  ...props
}: BadgeProps & { readonly condition: Condition; readonly label?: ReactNode }) => {
  const isTrue = condition.status === "True";
  const color = isTrue ? colors[condition.type] : undefined;

  return (
    <Badge
      label={label ?? condition.type}
      $disabled={!isTrue}
      {...(color && { $backgroundColor: color, $color: "white" })}
      // White can't be read on the light yellow that both themes have for it.
      {...(color === "notice" && { $style: { color: "black" } })}
      $tooltip={getTooltipProps({ Content: ConditionTooltipContent, contentProps: { condition } })}
      {...props}
    />
  );
};
