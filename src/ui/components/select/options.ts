import type { GroupBase } from "react-select";
import { sortByMatch } from "#core/utilities/texts/match-order.ts";

/** An option that a select offers. Further fields are handed back with the option that the user picks. */
export type SelectOption<Value = unknown> = {
  readonly value: Value;
  readonly label?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  /** In a `MultiSelect`: shows a box with a tick in it, or without. */
  readonly isSelected?: boolean | undefined;
  /** In a `MultiSelect`: stays above the others. */
  readonly pinned?: boolean | undefined;
};

/** The value of an option of a `MultiSelect` that selects all others, or none. */
export const allSelectedOptionValue = "all-selected-option-value";

export type AnyOption = SelectOption<unknown>;

export type OptionGroup<Option = AnyOption> = GroupBase<Option>;

/** The option that something stands for: a text for the one with that value and label. */
export type OptionFrom<Item> = Item extends { readonly options: readonly (infer Inner)[] }
  ? OptionFrom<Inner>
  : Item extends SelectOption
    ? Item
    : { readonly value: Item; readonly label: string };

export const isOptionGroup = (item: unknown): item is OptionGroup =>
  typeof item === "object" && item !== null && "options" in item;

const toOption = (item: unknown): AnyOption =>
  typeof item === "object" && item !== null
    ? (item as AnyOption)
    : { value: item, label: String(item) };

/** Options and groups of options, where some may have been given as texts. */
export const toOptions = (items: readonly unknown[]): readonly (AnyOption | OptionGroup)[] =>
  items.some((item) => typeof item !== "object" || isOptionGroup(item))
    ? items.map((item) =>
        isOptionGroup(item) ? { ...item, options: item.options.map(toOption) } : toOption(item),
      )
    : (items as readonly AnyOption[]);

/** What the user types is held against these. */
export const namesOf = ({ label, value }: AnyOption): readonly string[] => [label ?? String(value)];

/** Options by how well what the user types names them. What is pinned stays above. */
export const sortOptions = (options: readonly AnyOption[], typed: string): readonly AnyOption[] => [
  ...options.filter(({ pinned }) => pinned),
  ...sortByMatch(
    options.filter(({ pinned }) => !pinned),
    typed,
    namesOf,
  ),
];

export const flattenOptions = (items: readonly (AnyOption | OptionGroup)[]): readonly AnyOption[] =>
  items.flatMap((item) => (isOptionGroup(item) ? item.options : [item]));
