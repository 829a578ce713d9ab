/*
 * Renders the filter button of a column header, whose look follows `active`: while a filter is
 * applied it is pressed, in the primary colour and with another icon. Further button props are
 * spread last, so a caller can add a popover or override the defaults.
 */
import { observer } from "mobx-react";
import type { ComponentProps } from "react";
import { FilterAltIcon, FilterListIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { usePopoverIsOpen } from "#ui/elements/plugins/popover.tsx";

/**
 * Calls the popover hook in a child of the button, since ColumnFilterIcon itself stands outside of
 * the button it renders.
 */
const InactiveIcon = () => (
  <FilterListIcon $size="m" $color={usePopoverIsOpen() ? "grey20" : "inherit"} />
);

/** Stands in the header of a column, and opens what it is filtered by. */
export const ColumnFilterIcon = observer(
  ({
    active = false,
    ...props
  }: ComponentProps<typeof Button> & { readonly active?: boolean | undefined }) => (
    <Button
      aria-label="Filter"
      aria-pressed={active}
      $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
      $flexChild="fixed"
      $color={active ? "primary" : { normal: "grey25", hover: "grey20", disabled: "grey40" }}
      {...props}
    >
      {active ? <FilterAltIcon $size="m" /> : <InactiveIcon />}
    </Button>
  ),
);
