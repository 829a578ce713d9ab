import type { ComponentProps } from "react";
import { ExpandableDrawerItem } from "#ui/components/drawer/rows.tsx";
import { Button } from "#ui/elements/elements.ts";

/** A row that can be folded once it has more than so many items. */
export const ConditionalDrawerParamToggler = ({
  itemsCount,
  minItemsCountForToggle,
  ...props
}: ComponentProps<typeof ExpandableDrawerItem> & {
  readonly itemsCount: number;
  readonly minItemsCountForToggle: number;
}) => <ExpandableDrawerItem isExpandable={itemsCount > minItemsCountForToggle} {...props} />;

/** A text that does something when it is clicked, whatever the row around it does. */
export const InteractiveElement = (props: ComponentProps<typeof Button>) => (
  <Button $color="link" $textAlign="left" $font={{ forceWrap: true }} {...props} />
);
