/*
 * Gives the select components the toolbar's theme. The single select lets through a chosen part of
 * the props, while the multi-select takes them all.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { MultiSelect, type MultiSelectProps } from "#ui/components/select/multi-select.tsx";
import { Select, type SelectProps } from "#ui/components/select/select.tsx";

type ToolbarSelectProps<Item> = Pick<
  SelectProps<Item>,
  | "id"
  | "options"
  | "value"
  | "onChange"
  | "placeholder"
  | "className"
  | "menuPlacement"
  | "aria-label"
> & { readonly disabled?: boolean | undefined };

export const ToolbarSelect = <Item,>({ disabled = false, ...props }: ToolbarSelectProps<Item>) => (
  <Select {...props} isDisabled={disabled} themeName="toolbar" menuShouldScrollIntoView={false} />
);

/**
 * The theme and the class name come after the spread, so a caller can't replace them. The
 * stylesheet below relies on that class.
 */
export const ToolbarMultiSelect = <Item,>(props: MultiSelectProps<Item>) => (
  <MultiSelect {...props} themeName="toolbar" className="ToolbarMultiSelect" />
);

export const toolbarMultiSelectStylesheet = asStylesheet({
  id: "ui/components/toolbar/toolbar-multi-select.css",
  css: ".ToolbarMultiSelect { width: 200px }",
});
