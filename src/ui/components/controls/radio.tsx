/*
 * Provides radio buttons that get their state from the group around them through a React context.
 * The group holds no state: it passes down the value and the callback, each option compares its
 * own value with the group's, and a pick shows only once the owner gives the new value. Mouse and
 * keyboard end in the same place, the `onChange` of a native input inside the label.
 */
import { type ComponentProps, createContext, type ReactNode, use } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { onTrigger } from "#core/utilities/page/triggers.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";

/**
 * What an option learns from its group. The context can't know the type of the values, hence
 * `unknown` and `never`; nothing checks that an option's value suits its group's `onChange`.
 */
type Group = {
  readonly value: unknown;
  readonly onSelect: (value: never) => void;
  readonly disabled: boolean;
};

/**
 * Used by an option outside a group, where picking it does nothing.
 */
const GroupContext = createContext<Group>({ value: undefined, onSelect: noop, disabled: false });

export type RadioGroupProps<Value> = {
  /**
   * Without it no option is checked, unless an option's own value is undefined.
   */
  readonly value?: Value | undefined;
  readonly onChange: (value: Value) => void;
  /** Shows the options as buttons that are joined. */
  readonly asButtons?: boolean | undefined;
  /**
   * Disables the whole group, whatever its options say.
   */
  readonly disabled?: boolean | undefined;
  readonly className?: string | undefined;
  readonly children?: ReactNode;
};

/** `<RadioGroup value={sort} onChange={setSort}><Radio value="name" label="By name" />…</RadioGroup>` */
export const RadioGroup = <Value,>({
  value,
  onChange,
  asButtons,
  disabled = false,
  className,
  children,
}: RadioGroupProps<Value>) => (
  <div role="radiogroup" className={cssNames("RadioGroup", { buttonsView: asButtons }, className)}>
    <GroupContext value={{ value, onSelect: onChange, disabled }}>{children}</GroupContext>
  </div>
);

export type RadioProps = Omit<ComponentProps<"label">, "value"> & {
  readonly value: unknown;
  readonly label?: ReactNode;
  /** For a label of several lines. */
  readonly alignTop?: boolean | undefined;
  readonly disabled?: boolean | undefined;
};

/** An option of a `RadioGroup`. */
export const Radio = ({
  value,
  label,
  alignTop,
  disabled = false,
  className,
  ...props
}: RadioProps) => {
  const group = use(GroupContext);
  // Compared by identity: an object as value has to be the very same one, not an equal copy.
  const isChecked = group.value === value;
  // Either is enough, so an option can't enable itself in a disabled group.
  const isDisabled = disabled || group.disabled;

  return (
    <label
      {...props}
      className={cssNames(
        "Radio",
        { checked: isChecked, disabled: isDisabled, alignTop },
        className,
      )}
      tabIndex={isChecked || isDisabled ? undefined : 0}
      onKeyDown={onTrigger((event) => {
        // Otherwise a dialog around the group would take the same Enter as its own and might close
        // or submit.
        event.stopPropagation();
        // Clicking the label activates the input within, so the keyboard takes the same way as the
        // mouse. The label has the focus, since the input is kept out of the tab order; a checked
        // or disabled option is no tab stop either.
        (event.currentTarget as HTMLElement).click();
      })}
    >
      <input
        type="radio"
        tabIndex={-1}
        checked={isChecked}
        disabled={isDisabled}
        onChange={() => group.onSelect(value as never)}
      />
      <i className="tick" />
      {label !== undefined && <span className="label">{label}</span>}
    </label>
  );
};

/**
 * The native input is made transparent, not removed by `display: none`, so it keeps its radio role
 * for assistive technology while `.tick` draws what is seen. Joined buttons overlap by 1px, so
 * that two borders look like one.
 */
export const radioStylesheet = asStylesheet({
  id: "ui/components/controls/radio.css",
  css: `
.RadioGroup {
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 8px;

  &.buttonsView {
    flex-direction: row;
    gap: 0;

    .Radio {
      padding: 6px 12px;
      border: 1px solid var(--borderColor);

      + .Radio { margin-left: -1px; }
      &:first-child { border-radius: 3px 0 0 3px; }
      &:last-child { border-radius: 0 3px 3px 0; }
      &.checked { background: var(--radioActiveBackground); }
      &:focus-visible { border-color: var(--primary); }
      .tick { display: none; }
    }
  }
}

.Radio {
  display: flex;
  align-items: center;
  gap: 8px;
  color: var(--textColorPrimary);
  cursor: pointer;

  > input { position: absolute; opacity: 0; pointer-events: none; }
  &.alignTop { align-items: flex-start; }
  &.disabled { opacity: 0.5; pointer-events: none; }
  &.checked { color: var(--textColorAccent); cursor: default; }

  > .tick {
    flex: none;
    width: 16px;
    height: 16px;
    border: 2px solid var(--inputControlBorder);
    border-radius: 50%;
  }

  &:is(.checked, :focus-visible) > .tick { border-color: var(--colorInfo); }
  &.checked > .tick { box-shadow: inset 0 0 0 2px var(--mainBackground); background: var(--colorInfo); }
}
`,
});
