import { observer } from "mobx-react";
import {
  type KeyboardEvent,
  type ReactElement,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import ReactSelect, {
  type ActionMeta,
  type GroupBase,
  type InputActionMeta,
  type Props as ReactSelectProps,
  type SelectInstance,
} from "react-select";
import { hasModifier } from "#core/utilities/page/triggers.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { sortByMatch } from "#core/utilities/texts/match-order.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { useKeptOptions } from "./kept-options.ts";
import {
  type AnyOption,
  flattenOptions,
  isOptionGroup,
  namesOf,
  type OptionFrom,
  type OptionGroup,
  sortOptions,
  toOptions,
} from "./options.ts";
import { selectParts } from "./parts.tsx";
import { SelectContext } from "./select-context.ts";

type ChangeTrigger = "mouse" | "keyboard";

/** A change of a select, with what the user did. */
export type ChangeReport<Option> = ActionMeta<Option> & { readonly trigger: ChangeTrigger };

type Choice<Option, IsMulti> = IsMulti extends true ? readonly Option[] : Option | null;

export type SelectProps<Item, IsMulti extends boolean = false> = Omit<
  Partial<ReactSelectProps<OptionFrom<Item>, IsMulti, GroupBase<OptionFrom<Item>>>>,
  "id" | "onChange" | "options" | "value"
> & {
  readonly id?: string | undefined;
  /** Options, groups of options, or just texts. */
  readonly options: readonly Item[];
  /** That of the selected option, or those of all that are selected. */
  readonly value?: unknown;
  readonly onChange?:
    | ((choice: Choice<OptionFrom<Item>, IsMulti>, report: ChangeReport<OptionFrom<Item>>) => void)
    | undefined;
  /** "toolbar" is the small one. */
  readonly themeName?: "ostrel" | "toolbar" | undefined;
  /** In pixels. */
  readonly rowHeight?: number | undefined;
  readonly menuClass?: string | undefined;
  readonly menuStaysOpen?: boolean | undefined;
};

/** Where the stylesheet would lose against what the control sets by itself. */
const ownStyles = {
  menuPortal: (base: object) => ({ ...base, zIndex: "auto" }),
  // Above dialogs and the panels that are opened from them.
  menu: (base: object) => ({ ...base, zIndex: 1001, width: "max-content", minWidth: "100%" }),
  control: () => ({}),
  option: () => ({}),
};

const rowHeights = { ostrel: 32, toolbar: 28 };

const matches = (option: { readonly label: string }, text: string) =>
  option.label.toLowerCase().includes(text.trim().toLowerCase());

/** `Select`, for those who see to it by themselves that it is drawn again. */
export const NonObserverSelect = <Item, IsMulti extends boolean = false>({
  id,
  options: items,
  value = null,
  isMulti,
  onChange,
  onKeyDown,
  themeName = "ostrel",
  rowHeight = rowHeights[themeName],
  className,
  menuClass,
  menuStaysOpen = false,
  styles,
  components,
  ...props
}: SelectProps<Item, IsMulti>): ReactElement => {
  const select = useRef<SelectInstance<AnyOption, boolean, OptionGroup>>(null);
  const trigger = useRef<ChangeTrigger>("mouse");
  const [ownTyped, setTyped] = useState("");
  const typed = props.inputValue ?? ownTyped;
  const keep = useKeptOptions();
  const options = useMemo(() => {
    const given = keep(toOptions(items));

    return given.some(isOptionGroup)
      ? given.map((item) =>
          isOptionGroup(item) ? { ...item, options: sortOptions(item.options, typed) } : item,
        )
      : sortOptions(given as readonly AnyOption[], typed);
  }, [items, typed, keep]);

  // Enter takes the best match, also when it stands below others, or another one was reached before.
  useLayoutEffect(() => {
    const instance = select.current;
    const [best] = typed ? sortByMatch(instance?.getFocusableOptions() ?? [], typed, namesOf) : [];

    if (instance && best) {
      instance.setState({
        focusedOption: best,
        focusedOptionId: instance.getFocusedOptionId(best),
      });
    }
  }, [typed]);

  // An option that comes under a mouse at rest is not what the user has reached. It is once the mouse moves.
  const ignoreRestingMouse = () => {
    if (select.current) {
      select.current.blockOptionHover = true;
    }
  };
  useLayoutEffect(ignoreRestingMouse, []);

  // Without a label, the placeholder is its name, as for fields of the browser.
  useLayoutEffect(() => {
    const input = select.current?.inputRef;

    if (input && !input.labels?.length && isString(props.placeholder)) {
      input.ariaLabel ??= props.placeholder;
    }
  }, [props.placeholder]);

  // Other parts would be other components, so the select would lose its focus and what is typed.
  const [fixed] = useState(() => ({
    components: { ...selectParts, ...components },
    styles: {
      ...ownStyles,
      ...styles,
    },
  }));

  const all = flattenOptions(options);

  if (all[0] && !props.getOptionLabel && !props.formatOptionLabel && all[0].label === undefined) {
    console.warn("[SELECT]: will not display any label in dropdown");
  }

  const press = (event: KeyboardEvent<HTMLDivElement>) => {
    onKeyDown?.(event);
    const instance = select.current;

    if (event.altKey) {
      // The control would take arrows for itself that lead back in the window. It looks at React's event alone.
      Object.assign(event, { defaultPrevented: true });
    }

    if (!instance || event.defaultPrevented || hasModifier(event)) {
      return;
    }

    const { menuIsOpen, inputValue } = instance.props;

    if (event.key === "Escape" && (menuStaysOpen ? inputValue : menuIsOpen)) {
      // It closes the menu or empties the search, and does not also close the dialog around it.
      event.stopPropagation();
    }

    if (event.key === "Enter") {
      trigger.current = "keyboard";

      if (!instance.state.focusedOption) {
        event.preventDefault();
        instance.openMenu("first");
      }
    }
  };

  const reactSelectProps = {
    placeholder: "Select...",
    menuPlacement: "auto",
    menuPortalTarget: document.body,
    filterOption: matches,
    ...props,
    ...fixed,
    options,
    value: getSelected(all, value, isMulti),
    isMulti,
    unstyled: true,
    className: cssNames("Select", `theme-${themeName}`, className),
    classNamePrefix: "Select",
    classNames: {
      ...props.classNames,
      menu: () => cssNames(menuClass, `theme-${themeName}`, id && `${id}-options`),
    },
    onKeyDown: press,
    onMenuOpen: () => {
      props.onMenuOpen?.();
      ignoreRestingMouse();
    },
    onInputChange: (text: string, meta: InputActionMeta) => {
      const changed = props.onInputChange?.(text, meta);
      setTyped(changed ?? text);

      return changed;
    },
    onChange: (choice: never, meta: ActionMeta<never>) =>
      onChange?.(choice, { ...meta, trigger: getTrigger(meta.action, trigger.current) }),
    ...(id !== undefined && { instanceId: id, inputId: id }),
  };

  const context = useMemo(
    () => ({
      rowHeight,
      notifyMouseTrigger: () => {
        trigger.current = "mouse";
      },
    }),
    [rowHeight],
  );

  return (
    <SelectContext value={context}>
      <ReactSelect ref={select} {...(reactSelectProps as unknown as ReactSelectProps<AnyOption>)} />
    </SelectContext>
  );
};

const getSelected = (
  options: readonly AnyOption[],
  value: unknown,
  isMulti: boolean | undefined,
) => {
  if (!isMulti) {
    return value === null ? null : (options.find((option) => option.value === value) ?? null);
  }

  const values = new Set(value as Iterable<unknown> | null);

  return options.filter((option) => values.has(option.value));
};

const getTrigger = (action: string, last: ChangeTrigger): ChangeTrigger => {
  if (action === "pop-value") {
    return "keyboard";
  }

  return ["select-option", "deselect-option"].includes(action) ? last : "mouse";
};

/**
 * Lets the user pick one of many options, or several:
 *
 *     <Select options={["default", "kube-system"]} value={namespace} onChange={(picked) => …} />
 */
export const Select = observer(NonObserverSelect) as typeof NonObserverSelect;
