/*
 * Builds the columns that dashboard tables share, from one function that turns an item into its
 * cells. A caller passes that function to `getDashboardTableColumns` and calls the returned
 * factories for the columns it wants, with widths where they vary. All columns of one call read
 * from a common cache, so the cells of an item are worked out once however many columns show or
 * sort by them. Order numbers leave gaps between the columns.
 */
import type { ComponentProps, ComponentType, ReactNode } from "react";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import type { ColorName } from "#ui/elements/colors.ts";
import { Span } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

type SpanProps = ComponentProps<typeof Span>;

/** The cells of a row in a dashboard's table. */
export type DashboardCells = {
  /** The rows are sorted by it. */
  readonly status: string | number;
  /**
   * Any component that takes these three props will do, which lets callers pass the named icons
   * directly.
   */
  readonly Icon: ComponentType<{
    readonly $size?: TShirtSize;
    readonly $color?: ColorName;
    readonly $tooltip?: string;
  }>;
  readonly iconColor: ColorName;
  /** The status in words. */
  readonly iconText?: string | undefined;
  readonly kind: string;
  readonly name: string;
  readonly namespace: string;
  readonly typeText?: string | undefined;
  readonly typeColor?: SpanProps["$color"];
  readonly messageText?: string | undefined;
  readonly messageColor?: SpanProps["$color"];
  /**
   * Spread after the colour, so a `$color` in here wins over `messageColor`.
   */
  readonly messageProps?: SpanProps | undefined;
  readonly count?: ReactNode;
  /**
   * The number behind `count`, needed because a rendered node can't be compared when sorting.
   */
  readonly countValue?: number | undefined;
  readonly ageTimestamp?: string | undefined;
};

/** The columns that the tables of dashboards choose from, for rows whose cells a function gives. */
export const getDashboardTableColumns = <Item extends object>(
  cellsOf: (item: Item) => DashboardCells,
) => {
  // Keyed weakly by the item itself, so cells vanish with it. An item that is changed in place
  // keeps its old cells; fresh ones need a new object. For the same reason `cellsOf` should depend
  // on nothing but the item.
  const known = new WeakMap<Item, DashboardCells>();
  const getCells = (item: Item) => getOrInsertWith(known, item, () => cellsOf(item));

  // For the columns whose cell is plain text: one getter serves display, raw content and sorting,
  // so the three can't drift apart. The id doubles as the key into the cells.
  const getTextColumn = (
    id: "kind" | "name" | "namespace",
    header: string,
    orderNumber: number,
    size: number,
  ): ListColumn<Item> => {
    const getText = (item: Item) => getCells(item)[id];

    return {
      id,
      orderNumber,
      header,
      size,
      content: getText,
      rawContent: getText,
      sortingCallback: getText,
    };
  };

  return {
    status: (): ListColumn<Item> => ({
      id: "status",
      orderNumber: 10,
      header: "",
      size: 40,
      minSize: 40,
      maxSize: 40,
      enableResizing: false,
      content: (item) => {
        // The tooltip is left out entirely when there is no text, as the type of the icon's prop
        // allows a string but does not name undefined.
        const { Icon, iconColor, iconText } = getCells(item);

        return (
          <Icon
            $size="m"
            $color={iconColor}
            {...(iconText !== undefined && { $tooltip: iconText })}
          />
        );
      },
      rawContent: (item) => getCells(item).status,
      // Sorts by the value and not by the icon. A number lets a caller set its own ranking: with 0
      // for failing and 1 for waiting, failing comes first in ascending order, whereas the words
      // would sort by alphabet.
      sortingCallback: (item) => getCells(item).status,
    }),
    kind: (size: number) => getTextColumn("kind", "Kind", 20, size),
    name: (size: number) => getTextColumn("name", "Name", 30, size),
    namespace: (size: number) => getTextColumn("namespace", "Namespace", 35, size),
    type: (size: number): ListColumn<Item> => ({
      id: "type",
      orderNumber: 40,
      header: "Type",
      size,
      content: (item) => {
        const { typeText, typeColor = "inherit" } = getCells(item);

        // Without a text the cell holds no element at all, rather than an empty coloured span.
        return typeText && <Span $color={typeColor}>{typeText}</Span>;
      },
      rawContent: (item) => getCells(item).typeText,
      sortingCallback: (item) => getCells(item).typeText,
    }),
    message: (): ListColumn<Item> => ({
      id: "message",
      orderNumber: 50,
      header: "Message",
      size: 400,
      content: (item) => {
        const { messageText, messageColor = "inherit", messageProps } = getCells(item);

        return (
          messageText && (
            <Span $color={messageColor} {...messageProps}>
              {messageText}
            </Span>
          )
        );
      },
      rawContent: (item) => getCells(item).messageText,
      sortingCallback: (item) => getCells(item).messageText,
    }),
    count: (): ListColumn<Item> => ({
      id: "count",
      orderNumber: 60,
      header: "Count",
      size: 80,
      enableResizing: false,
      content: (item) => getCells(item).count,
      rawContent: (item) => getCells(item).countValue,
      sortingCallback: (item) => getCells(item).countValue,
    }),
    // Shows a running duration but sorts by the timestamp. Ascending order therefore starts with
    // the oldest item, provided that the timestamps are written in the same format.
    age: (): ListColumn<Item> => ({
      id: "age",
      orderNumber: 70,
      header: "Age",
      size: 90,
      enableResizing: false,
      content: (item) => {
        const { ageTimestamp } = getCells(item);

        return ageTimestamp && <ReactiveDuration timestamp={ageTimestamp} />;
      },
      rawContent: (item) => getCells(item).ageTimestamp,
      sortingCallback: (item) => getCells(item).ageTimestamp,
    }),
  };
};
