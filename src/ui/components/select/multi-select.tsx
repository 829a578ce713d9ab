/*
 * Turns each single change that react-select reports into the whole list of options selected after
 * it. A key press or a captured click first notes in `nextChange` how the change is made; `change`
 * reads that note, and `getNextSelected` builds the list for `onChange`. The selection itself is
 * not stored here: the caller passes it back as `isSelected` or `value`. Opening the menu fixes
 * which options go on top, and closing it lifts that.
 */
import { observer } from "mobx-react";
import { type KeyboardEvent, type ReactElement, useRef, useState } from "react";
import type { InputActionMeta } from "react-select";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { useArrangedOptions } from "./arranged-options.ts";
import { multiSelectParts, OptionClickContext } from "./multi-select-parts.tsx";
import {
  type AnyOption,
  allSelectedOptionValue,
  flattenOptions,
  type OptionFrom,
  toOptions,
} from "./options.ts";
import { type ChangeReport, Select, type SelectProps } from "./select.tsx";

export type MultiSelectReport<Option> = ChangeReport<Option> & {
  readonly isSelectAction: boolean;
  readonly isSelectAllOption: boolean;
  /** Whether Control or Command was held. */
  readonly modifierKeyUsed: boolean;
};

export type MultiSelectProps<Item> = Omit<SelectProps<Item, true>, "isMulti" | "onChange"> & {
  /** Called with all options that are selected now. */
  readonly onChange?:
    | ((selected: readonly OptionFrom<Item>[], report: MultiSelectReport<OptionFrom<Item>>) => void)
    | undefined;
  /** Otherwise a click on the name of an option picks it alone, and only its box toggles it. */
  readonly togglesOptionOnNameClick?: boolean | undefined;
};

/** The summary of what is selected stays beside what is typed, however narrow the control is. */
const ownStyles = { valueContainer: (base: object) => ({ ...base, flexWrap: "nowrap" }) };

const NonObserverMultiSelect = <Item,>({
  options: items,
  value,
  onChange,
  togglesOptionOnNameClick = false,
  menuIsOpen,
  onMenuOpen,
  onMenuClose,
  inputValue,
  onInputChange,
  onKeyDown,
  classNames,
  components,
  styles,
  ...props
}: MultiSelectProps<Item>): ReactElement => {
  const given = toOptions(items);
  const values = new Set(value as Iterable<unknown> | undefined);
  const isSelected = (option: AnyOption) => option.isSelected ?? values.has(option.value);
  const getSelected = () => flattenOptions(given).filter(isSelected);

  const { arrange, putOnTop } = useArrangedOptions();
  // Runs once, before `arrange` is called below, so a menu that the caller opens from the start
  // has the selected options on top at once.
  const [ownMenuIsOpen, setMenuIsOpen] = useState(() => {
    putOnTop(menuIsOpen ? getSelected().map((option) => option.value) : []);

    return false;
  });
  const [typed, setTyped] = useState("");
  const [isMovedByKeys, setIsMovedByKeys] = useState(false);
  // A ref, since the note is written and read within the same event, when state would still hold
  // its old value.
  const nextChange = useRef({ isTick: false, isTyped: false, modifierKeyUsed: false });
  const options = arrange(given);

  const openMenu = () => {
    putOnTop(getSelected().map((option) => option.value));
    setMenuIsOpen(true);
    onMenuOpen?.();
  };

  const closeMenu = () => {
    putOnTop([]);
    setMenuIsOpen(false);
    onMenuClose?.();
  };

  const getNextSelected = (option: AnyOption, isSelectAction: boolean): readonly AnyOption[] => {
    const select = (selected: AnyOption) => ({ ...selected, isSelected: true });
    const others = flattenOptions(options).filter(
      (other) => other.value !== allSelectedOptionValue,
    );

    if (option.value === allSelectedOptionValue) {
      return isSelectAction ? others.map(select) : [];
    }

    if (nextChange.current.isTick || togglesOptionOnNameClick) {
      // Flips the picked option and leaves the others. With shop selected and default ticked,
      // default gives false !== true and comes in, shop gives true !== false and stays, argo gives
      // false !== false and stays out.
      return others
        .filter((other) => isSelected(other) !== (other.value === option.value))
        .map(select);
    }

    // The option becomes the whole selection. The menu closes before the caller is told of the
    // change.
    closeMenu();
    setTyped("");
    setIsMovedByKeys(false);

    return [select(option)];
  };

  const change = (_: unknown, report: ChangeReport<AnyOption>) => {
    const { action, option } = report;
    const isSelectAllOption = option?.value === allSelectedOptionValue;

    // A change without an option is ignored, and so is the option for all when it is the sole one,
    // with nothing else to select.
    if (!option || (isSelectAllOption && flattenOptions(options).length === 1)) {
      return;
    }

    const isSelectAction = action === "select-option";

    // `onInputChange` below keeps the text when an option is picked, so it is emptied here for the
    // next name.
    if (nextChange.current.isTyped) {
      setTyped("");
    }

    onChange?.(
      getNextSelected(option, isSelectAction) as readonly OptionFrom<Item>[],
      {
        ...report,
        isSelectAction,
        isSelectAllOption,
        modifierKeyUsed: nextChange.current.modifierKeyUsed,
      } as unknown as MultiSelectReport<OptionFrom<Item>>,
    );
  };

  const press = (event: KeyboardEvent<HTMLDivElement>) => {
    const { key, repeat, ctrlKey, metaKey } = event;
    // Who types a name adds it to what he has chosen.
    const isTyped = key === "Enter" && (inputValue ?? typed) !== "";
    // `Select` calls this before the control handles the key, so the note is ready when the change
    // comes. Enter with nothing typed counts as a click on the name.
    nextChange.current = {
      isTick: key === " " || isTyped,
      isTyped,
      modifierKeyUsed: ctrlKey || metaKey,
    };

    if (key === "ArrowDown" || key === "ArrowUp") {
      setIsMovedByKeys(true);
    } else if (key === "Escape") {
      // The text outlives the closing of the menu, so Escape has to empty it here.
      setTyped("");
    } else if (key === " " && repeat && !(inputValue ?? typed)) {
      // A held Space would toggle the same option again and again. The control leaves out a key
      // whose default is prevented.
      event.preventDefault();
    }

    onKeyDown?.(event);
  };

  const selectProps = {
    closeMenuOnSelect: false,
    hideSelectedOptions: false,
    isClearable: false,
    backspaceRemovesValue: false,
    tabSelectsValue: false,
    ...props,
    options,
    value: value ?? getSelected().map((option) => option.value),
    isMulti: true as const,
    menuIsOpen: menuIsOpen ?? ownMenuIsOpen,
    inputValue: inputValue ?? typed,
    classNames: {
      ...classNames,
      // The reached option is not marked until an arrow key has been used.
      option: ({ isFocused }: { readonly isFocused: boolean }) =>
        cssNames(isFocused && isMovedByKeys ? "show-focused-items" : "hide-focused-items"),
    },
    components: { ...multiSelectParts, ...components },
    styles: { ...ownStyles, ...styles },
    onMenuOpen: openMenu,
    onMenuClose: closeMenu,
    onKeyDown: press,
    onChange: change,
    onInputChange: (text: string, meta: InputActionMeta) => {
      // Picking an option and closing the menu would empty what the user looks for.
      if (meta.action !== "set-value" && meta.action !== "menu-close") {
        setTyped(text);
        onInputChange?.(text, meta);
      }
    },
  };

  return (
    <OptionClickContext
      value={({ target, ctrlKey, metaKey }) => {
        // Replaces the note of an earlier key, so a click that follows a typed Enter does not
        // count as typing.
        nextChange.current = {
          isTyped: false,
          isTick: (target as Element).closest(".Checkbox") !== null,
          modifierKeyUsed: ctrlKey || metaKey,
        };
      }}
    >
      <Select<AnyOption, true> {...(selectProps as unknown as SelectProps<AnyOption, true>)} />
    </OptionClickContext>
  );
};

/** Lets the user pick several options, and shows which are picked: each has a box for a tick. */
export const MultiSelect = observer(NonObserverMultiSelect) as typeof NonObserverMultiSelect;
