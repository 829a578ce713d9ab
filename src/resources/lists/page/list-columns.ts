import type { ComponentType, ReactNode } from "react";

/** A column of a list, about the items that its rows show. */
export type ListColumn<Item = never> = {
  /** Unique in the list. */
  readonly id: string;
  readonly orderNumber?: number | undefined;
  readonly header?: string | ComponentType | undefined;
  /** What a cell shows. It is given the parameter of the list as well. */
  readonly content: (item: Item, param: never) => ReactNode;
  /** The plain value of a cell, for those who read it. Without one the column is not exported. */
  readonly rawContent?: ((item: Item) => string | number | Date | undefined) | undefined;
  /** What rows are sorted by once the user clicks on the header. */
  readonly sortingCallback?: ((item: Item) => string | number | undefined) | undefined;
  /** Widths are in pixels. */
  readonly size?: number | undefined;
  readonly minSize?: number | undefined;
  readonly maxSize?: number | undefined;
  readonly enableResizing?: boolean | undefined;
  readonly enableDragging?: boolean | undefined;
  /** Shown and hidden together with the column of this id. */
  readonly showWithColumn?: string | undefined;
};

/** With the name of who contributed it, to be told when it fails. */
export type AggregatedColumn<Item = never> = ListColumn<Item> & { readonly source: string };
