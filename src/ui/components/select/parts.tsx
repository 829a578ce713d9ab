/*
 * Adapts parts of react-select: icons of our own, a menu list that draws what is in view, and no
 * separator between the indicators. The parts wrap those of the library and pass all props on, so
 * its behaviour stays. `Option` also reports clicks through the select's context.
 */
import type { ComponentType } from "react";
import {
  type ClearIndicatorProps,
  components,
  type DropdownIndicatorProps,
  type MultiValueRemoveProps,
  type OptionProps,
} from "react-select";
import { Icon } from "#ui/components/icons/icon.tsx";
import { MenuList } from "./menu-list.tsx";
import { useSelectContext } from "./select-context.ts";

const Option = (props: OptionProps) => {
  const { notifyMouseTrigger } = useSelectContext();
  const { onClick } = props.innerProps;

  return (
    <components.Option
      {...props}
      innerProps={{
        ...props.innerProps,
        // The order matters: the control's own handler leads to `onChange`, which reads the
        // trigger. Notified later, a click after Enter would be reported as made by keyboard.
        onClick: (event) => {
          notifyMouseTrigger();
          onClick?.(event);
        },
      }}
    />
  );
};

const DropdownIndicator = (props: DropdownIndicatorProps) => (
  <components.DropdownIndicator {...props}>
    <Icon small material="expand_more" />
  </components.DropdownIndicator>
);

const ClearIndicator = (props: ClearIndicatorProps) => (
  <components.ClearIndicator {...props}>
    <Icon smallest material="close" />
  </components.ClearIndicator>
);

const MultiValueRemove = (props: MultiValueRemoveProps) => (
  <components.MultiValueRemove {...props}>
    <Icon size={14} material="close" />
  </components.MultiValueRemove>
);

/** Our own parts of the select control. */
export const selectParts: Readonly<Record<string, ComponentType<never> | null>> = {
  ClearIndicator,
  DropdownIndicator,
  IndicatorSeparator: null,
  MenuList,
  MultiValueRemove,
  Option,
};
