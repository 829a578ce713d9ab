/*
 * Keeps the menu of a `MultiSelect` open and in place, with the control as its search field. The
 * caller's props stand between two groups of settings: they can replace the placeholder, the label
 * format and the toggling by name, but not the parts, the styles or what keeps the menu open.
 */
import type { ComponentType, ReactElement } from "react";
import { Icon } from "#ui/components/icons/icon.tsx";
import { MultiSelect, type MultiSelectProps } from "./multi-select.tsx";
import type { SelectOption } from "./options.ts";

type ListOption = SelectOption & {
  /** Shows the option in place of its label. */
  readonly Label?: ComponentType<never> | undefined;
  readonly labelProps?: object | undefined;
};

const OptionLabel = ({ Label, labelProps, label }: ListOption) => {
  const Shown = Label as ComponentType<object> | undefined;

  return Shown ? <Shown {...labelProps} /> : label;
};

const parts = {
  DropdownIndicator: () => <Icon smallest material="search" />,
};

/**
 * Takes the place of the z-index and width that `Select` gives to a floating menu.
 */
const styles = { menu: () => ({}) };

/** A `MultiSelect` whose options are always in view, below a field to search them. */
export const MultiSelectList = <Option extends ListOption>({
  className,
  ...props
}: MultiSelectProps<Option>): ReactElement => (
  <MultiSelect
    togglesOptionOnNameClick
    placeholder="Search..."
    formatOptionLabel={(option) => <OptionLabel {...(option as ListOption)} />}
    {...props}
    className={`MultiSelectList ${className ?? ""}`}
    controlShouldRenderValue={false}
    menuIsOpen
    menuStaysOpen
    menuPlacement="bottom"
    menuPortalTarget={null}
    menuShouldScrollIntoView={false}
    components={parts}
    styles={styles}
  />
);
