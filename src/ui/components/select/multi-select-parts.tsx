/*
 * Supplies the options with a checkbox and the short summary that a control for several values
 * shows. An option passes its clicks to the context in the capture phase, so the provider learns
 * what was hit before the option's own handler changes the selection.
 */
import { type ComponentType, createContext, type MouseEvent, use } from "react";
import type { MultiValueProps, OptionProps } from "react-select";
import { noop } from "#core/utilities/values/defined.ts";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import { type AnyOption, allSelectedOptionValue } from "./options.ts";
import { selectParts } from "./parts.tsx";

/** Is told of each click on an option before that changes anything. */
export const OptionClickContext = createContext<(event: MouseEvent) => void>(noop);

const SelectOption = selectParts.Option as ComponentType<OptionProps<AnyOption>>;

const TickedOption = ({ children, ...props }: OptionProps<AnyOption>) => {
  const { isSelected } = props.data;

  return (
    <SelectOption
      {...props}
      innerProps={{ ...props.innerProps, onClickCapture: use(OptionClickContext) }}
    >
      {isSelected !== undefined && <Checkbox checked={isSelected} aria-hidden />}
      {children}
    </SelectOption>
  );
};

/** The first value, and how many more there are. */
const ValueSummary = ({ index, data, getValue, selectProps }: MultiValueProps<AnyOption>) => {
  // The control draws this part once for each value, so the first one speaks for all. It gives way
  // to typed text.
  if (index !== 0 || selectProps.inputValue) {
    return null;
  }

  const selected = getValue();
  // Three selected options show the first label and +2; the option for all shows its label alone.
  const all = selected.find(({ value }) => value === allSelectedOptionValue);
  const others = all ? 0 : selected.length - 1;

  return (
    <span className="Select__summary">
      <span>{selectProps.getOptionLabel(all ?? data)}</span>
      {others > 0 && <span>+{others}</span>}
    </span>
  );
};

export const multiSelectParts = { MultiValue: ValueSummary, Option: TickedOption };
