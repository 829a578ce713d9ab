import type { ComponentProps, ComponentType } from "react";
import {
  AddIcon,
  ArrowDownwardIcon,
  ArrowUpwardIcon,
  type NamedIconProps,
  RemoveIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Button, ClickableDiv, Div } from "#ui/elements/elements.ts";
import { isDisabled } from "#ui/elements/is-disabled.ts";

// What tables of extensions look like those of the application with.

const look = {
  $flex: { verticalAlign: "center", gap: "xs" },
  $font: { size: "s", bold: "600", textOverflow: "clip" },
  $color: "textHighlight",
} as const;

export const ColumnHeader = (props: ComponentProps<typeof Div>) => <Div {...look} {...props} />;

/** Shows the order that it is given, and asks for another one by a click. */
export const SortableColumnHeader = ({
  sortedBy,
  onSort,
  children,
  ...props
}: ComponentProps<typeof ClickableDiv> & {
  readonly sortedBy?: "ascending" | "descending" | undefined;
  readonly onSort: () => void;
}) => (
  <ClickableDiv {...look} $cursor="pointer" $onClick={onSort} {...props}>
    {children}
    {sortedBy === "ascending" && <ArrowUpwardIcon $size="l" $color="textHighlight" />}
    {sortedBy === "descending" && <ArrowDownwardIcon $size="l" $color="textHighlight" />}
  </ClickableDiv>
);

type RoundButtonProps = ComponentProps<typeof Button> & { readonly label: string };

const getRoundButton =
  (Icon: ComponentType<NamedIconProps>, colors: ComponentProps<typeof Button>) =>
  ({ label, ...props }: RoundButtonProps) => (
    <Button
      aria-label={label}
      $tooltip={label}
      $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
      $padding="xs"
      $border={{ width: "zero", radius: "full" }}
      $cursor={isDisabled(props) ? "default" : "pointer"}
      {...colors}
      {...props}
    >
      <Icon $size="xl" />
    </Button>
  );

/** Stands in the corner of a table, and adds a row to it. */
export const RoundAddButton = getRoundButton(AddIcon, {
  $backgroundColor: "primary",
  $color: "white",
});

export const RoundRemoveButton = getRoundButton(RemoveIcon, {
  $backgroundColor: "grey30",
  $color: "textDefault",
});
