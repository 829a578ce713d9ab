/*
 * Draws a card with a title, a main number and a row of coloured counts, all from props and
 * without state of its own. SummaryCard drops the counts that are zero and hands the others to
 * Chip, which shows the names behind a count in a tooltip. Clicking, the menu on right click and
 * the hover colour are there only if the props for them are given.
 */
import type { ComponentType, ReactNode } from "react";
import type { KubeResourceListNavigationParams } from "#resources/tabs/navigation/contracts.ts";
import { kubeResourceListLinkMenuKind } from "#resources/tabs/navigation/contracts.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import type { ColorName } from "#ui/elements/colors.ts";
import { ClickableDiv, Div, Span } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import type { TShirtSize } from "#ui/elements/scale.ts";

/**
 * The name is the React key, so names should not repeat within a list.
 */
export const NameList = ({ names }: { readonly names: readonly string[] }) =>
  names.map((name) => <div key={name}>{name}</div>);

/** How many objects are in a state that is worth a look. */
type SummaryChip = {
  /**
   * Just tells chips apart for React, which does not pass it on to Chip.
   */
  readonly key: string;
  readonly count: number;
  readonly label: string;
  readonly color: ColorName;
  readonly Icon?: ComponentType<{ readonly $size?: TShirtSize }> | undefined;
  readonly names?: readonly string[] | undefined;
};

/** More names than that fill the screen. */
const mostNames = 20;

/**
 * With 23 names the result has 21 entries, the last being "and 3 more". Exactly 20 names are
 * returned as they are.
 */
const toShortList = (names: readonly string[]) =>
  names.length > mostNames
    ? [...names.slice(0, mostNames), `and ${names.length - mostNames} more`]
    : names;

const Chip = ({ count, label, color, Icon, names = [] }: SummaryChip) => (
  <Span
    $flex={{ gap: "xxs", verticalAlign: "center" }}
    $color={color}
    $font={{ size: "xs", noWrap: true }}
    {...(names.length > 0 && {
      $tooltip: getTooltipProps({ Content: NameList, contentProps: { names: toShortList(names) } }),
    })}
  >
    {Icon && <Icon $size="m" />}
    {count} {label}
  </Span>
);

type SummaryCardProps = {
  readonly id: string;
  readonly title: string;
  readonly icon: ReactNode;
  /**
   * Left out as soon as there is a note, even an empty one, since the note is compared with
   * undefined. A value of 0 is still shown, because the check is on the object and not on its
   * value.
   */
  readonly primary?:
    | {
        readonly value: ReactNode;
        readonly label: string;
        readonly tooltip?: string | undefined;
      }
    | undefined;
  /** Stands in the place of numbers that are not known. */
  readonly note?: string | undefined;
  readonly chips?: readonly SummaryChip[] | undefined;
  readonly onClick?: (() => unknown) | undefined;
  /** The one that a right click offers to open elsewhere. */
  readonly list?: KubeResourceListNavigationParams | undefined;
  readonly actions?: ReactNode;
  readonly children?: ReactNode;
};

/** Sums up the objects of a kind, or of some that belong together. */
export const SummaryCard = ({
  id,
  title,
  icon,
  primary,
  note,
  chips = [],
  onClick,
  list,
  actions,
  children,
}: SummaryCardProps) => {
  // Filtered ahead of drawing, so that the row around the chips disappears as well when all counts
  // are zero.
  const shownChips = chips.filter(({ count }) => count > 0);

  // The conditional spreads leave a prop out altogether where there is nothing to pass. Children
  // come before the actions, which close the card.
  return (
    <ClickableDiv
      data-card={id}
      aria-label={title}
      $flex={{ direction: "vertical", gap: "xs" }}
      $flexChild
      $padding="l"
      $border={{
        width: "xxs",
        radius: "ml",
        color: { normal: "borderPrimary", ...(onClick && { hover: "primary" }) },
      }}
      $backgroundColor="backgroundPrimary"
      $className="DashboardCard"
      {...(onClick && { $onClick: onClick })}
      {...(list && {
        $dropDownMenu: dropDownMenu(kubeResourceListLinkMenuKind, {
          openOn: "right-click",
          data: list,
        }),
      })}
    >
      <Div
        $flex={{ gap: "xs", verticalAlign: "center" }}
        $font={{ size: "m", bold: "600" }}
        $color="textHighlight"
      >
        {icon}
        {title}
      </Div>
      {note !== undefined && <Div $color="textMuted">{note}</Div>}
      {primary && note === undefined && (
        <Div {...(primary.tooltip !== undefined && { $tooltip: primary.tooltip })}>
          <Span $font={{ size: "xl", bold: "600" }} $color="textHighlight">
            {primary.value}
          </Span>{" "}
          <Span $font={{ size: "xs" }}>{primary.label}</Span>
        </Div>
      )}
      {shownChips.length > 0 && (
        <Div $flex={{ gap: "s", wrap: true }}>
          {shownChips.map((chip) => (
            <Chip {...chip} key={chip.key} />
          ))}
        </Div>
      )}
      {children}
      {actions}
    </ClickableDiv>
  );
};
