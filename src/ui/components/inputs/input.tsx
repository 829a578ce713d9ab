/*
 * Renders a field of one or more lines with its icons and messages. The text is kept either by the
 * caller, through `value`, or by the field itself, with `ownText` as a copy for rendering. Typing
 * runs through `change`, and Enter through `submit`, which relies on the validity known from the
 * last render. When `value` changes, the caret is put back first and the text is checked after
 * that. `isDirty` is apart from validity: it decides whether the messages may be seen.
 */
import { debounce } from "es-toolkit";
import {
  type ChangeEvent,
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { hasModifier } from "#core/utilities/page/triggers.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import type { Field, InputIcon, InputProps } from "./input-props.ts";
import { useValidation } from "./use-validation.ts";

/**
 * On other types, such as "number", `setSelectionRange` throws. A field without a type is a text
 * field.
 */
const typesWithSelection = ["", "text", "search", "url", "tel", "password"];
/**
 * Milliseconds without typing before messages may appear.
 */
const dirtyDelay = 500;

/** The text field of forms: `<Input value={name} onChange={setName} validators={systemNameValidator} />` */
export const Input = (props: InputProps) => {
  const {
    ref,
    value,
    defaultValue,
    onChange,
    onSubmit,
    onFocus,
    onBlur,
    onKeyDown,
    validators: _validators,
    trim,
    multiLine,
    rows = 1,
    maxRows = 20,
    maxLength,
    theme,
    iconLeft,
    iconRight,
    contentLeft,
    contentRight,
    autoSelectOnFocus,
    blurOnEnter = true,
    dirty,
    showValidationLine,
    shrinkable,
    focusableId,
    className,
    ...fieldProps
  } = props;
  const field = useRef<Field>(null);
  // An empty text from the caller is still the caller's; only undefined leaves the text to the
  // field.
  const isControlled = value !== undefined;
  const [ownText, setOwnText] = useState(defaultValue ?? "");
  const [isFocused, setIsFocused] = useState(false);
  const [isDirty, setIsDirty] = useState(dirty ?? false);
  // Must be the same function in each render, or every keystroke would start a timer of its own.
  const markAsDirty = useMemo(() => debounce(() => setIsDirty(true), dirtyDelay), []);
  // Set by `submit` and read by the effect that runs when the caller has changed the text.
  const isAfterSubmit = useRef(false);
  /** Where the user is in the text that he has just typed. */
  const typedAt = useRef<readonly [start: number | null, end: number | null]>(undefined);

  // The field holds the current text if the caller does not. Before it is mounted, only the
  // default is known.
  const getText = () => value ?? field.current?.value ?? defaultValue ?? "";
  const getValue = () => (trim ? getText().trim() : getText());
  const { valid, validating, errors, validate } = useValidation(props, getValue, field);

  useEffect(() => () => markAsDirty.cancel(), [markAsDirty]);

  // Undefined leaves the state to the component, while true or false sets it whenever the prop
  // changes.
  useEffect(() => {
    if (dirty !== undefined) {
      setIsDirty(dirty);
    }
  }, [dirty]);

  // A layout effect runs before the browser paints, so the caret is not seen to jump.
  useLayoutEffect(() => {
    const element = field.current;

    // A text that the caller has changed while it was typed would leave the caret at its end.
    if (
      element &&
      typedAt.current &&
      document.activeElement === element &&
      typesWithSelection.includes(fieldProps.type ?? "")
    ) {
      element.setSelectionRange(...typedAt.current);
    }

    // Forgotten, so that a later text that was not typed does not get this position.
    typedAt.current = undefined;
  }, [value]);

  // Checks the first text too, and those that the caller sets without any typing.
  useEffect(() => {
    validate();

    // The user has just sent the text away: he need not hear that none is left.
    if (isAfterSubmit.current) {
      isAfterSubmit.current = false;
      setIsDirty(false);
    }
  }, [value, defaultValue]);

  // Takes the same way as typing, so `change` runs and the caller hears of it. The text that is
  // already there causes no event.
  const setValue = (text = "") => {
    const element = field.current;

    if (element && text !== getText()) {
      // As if it was typed: React takes no notice of a text that is only assigned.
      const { prototype } = multiLine ? HTMLTextAreaElement : HTMLInputElement;
      Object.getOwnPropertyDescriptor(prototype, "value")?.set?.call(element, text);
      element.dispatchEvent(new Event("input", { bubbles: true }));
    }
  };

  useImperativeHandle(ref, () => ({
    getValue,
    setValue,
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
    select: () => field.current?.select(),
    validate,
    setDirty: (isNowDirty = true) => setIsDirty(isNowDirty),
  }));

  // A caller that keeps the text is told at once, valid or not, since the field shows only what he
  // hands back. A field that keeps its own text tells only of a valid one, after the check.
  const change = async (event: ChangeEvent<Field>) => {
    const element = event.currentTarget;
    markAsDirty();
    typedAt.current = [element.selectionStart, element.selectionEnd];
    // Read before the check, during which the user may type on.
    const text = element.value;

    if (!isControlled) {
      setOwnText(text);
      const outcome = validate();

      // An answer given at once is not awaited, so `onChange` is still called within the event.
      if (!(typeof outcome === "boolean" ? outcome : await outcome)) {
        return;
      }
    }

    onChange?.(text, event);
  };

  const submit = (event: KeyboardEvent<Field>) => {
    if (valid) {
      if (multiLine) {
        // Enter would add a line break to the text that is being submitted.
        event.preventDefault();
      }

      onSubmit?.(getValue(), event);
      // A mark still pending from the last keystroke would otherwise make the emptied field dirty.
      markAsDirty.cancel();
      // The text of a caller is his to empty, so the state is cleaned up once `value` changes.
      isAfterSubmit.current = isControlled;

      // Without `onSubmit` nobody has taken the text, so it stays.
      if (!isControlled && onSubmit) {
        empty();
      }
    } else {
      // Shows the messages now instead of after the delay.
      setIsDirty(true);
    }

    // A form is submitted by Enter only while one of its fields has the focus, and in a dialog the user may
    // have more to type.
    if (blurOnEnter && !field.current?.form && !field.current?.closest('[role="dialog"]')) {
      field.current?.blur();
    }
  };

  // The field is emptied first, because `validate` reads the text from it. A plain assignment
  // fires no event, so `onChange` is not called.
  const empty = () => {
    if (field.current) {
      field.current.value = "";
    }

    setOwnText("");
    setIsDirty(false);
    validate();
  };

  // The caller's props come first, so the ones set here win.
  const elementProps = {
    ...fieldProps,
    ref: field,
    className: "input box grow",
    spellCheck: false,
    ...(isControlled ? { value } : { defaultValue }),
    "aria-invalid": isDirty && !valid ? true : undefined,
    onChange: (event: ChangeEvent<Field>) => void change(event),
    onFocus: (event: FocusEvent<Field>) => {
      onFocus?.(event);
      setIsFocused(true);

      if (autoSelectOnFocus) {
        field.current?.select();
      }
    },
    onBlur: (event: FocusEvent<Field>) => {
      onBlur?.(event);
      setIsFocused(false);
    },
    onKeyDown: (event: KeyboardEvent<Field>) => {
      onKeyDown?.(event);

      // The Enter that ends the composition of a text is part of typing it.
      const isEnter = event.key === "Enter" && !event.repeat && !event.nativeEvent.isComposing;

      // Enter in a field of many lines without `onSubmit` is left to the browser, which breaks the
      // line.
      if (isEnter && !hasModifier(event) && !(multiLine && !onSubmit)) {
        submit(event);
      }
    },
  };

  const text = isControlled ? value : ownText;
  // For an icon, `isDirty` means that there is a text, unlike the state of that name. A string is
  // taken as the name of an icon.
  const renderIcon = (icon: InputIcon) => {
    if (isFunction(icon)) {
      return (icon as (state: object) => ReactNode)({ isDirty: text !== "" });
    }

    return typeof icon === "string" ? <Icon small material={icon} /> : icon;
  };

  return (
    <div
      className={cssNames("Input", className, theme && ["theme", "round"], {
        black: theme === "round-black",
        focused: isFocused,
        disabled: fieldProps.disabled,
        invalid: !valid,
        dirty: isDirty,
        validating,
        validatingLine: validating && showValidationLine,
        shrinkable,
      })}
    >
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the field is in it */}
      <label className="input-area flex gaps align-center focus-frame">
        {contentLeft}
        {renderIcon(iconLeft)}
        {multiLine ? (
          <textarea
            {...(elementProps as unknown as ComponentProps<"textarea">)}
            rows={rows}
            style={
              { "--rows": rows, "--max-rows": maxRows, ...fieldProps.style } as React.CSSProperties
            }
          />
        ) : (
          <input
            {...(elementProps as unknown as ComponentProps<"input">)}
            data-focusable-handle={focusableId}
          />
        )}
        {renderIcon(iconRight)}
        {contentRight}
      </label>
      <div className="input-info flex gaps">
        {isDirty && !valid && errors.length > 0 && (
          <div className="errors box grow" role="alert">
            {errors.map((message) => (
              <p key={message}>{message}</p>
            ))}
          </div>
        )}
        {maxLength !== undefined && multiLine && (
          <div className="maxLengthIndicator box right">
            {text.length} / {maxLength}
          </div>
        )}
      </div>
    </div>
  );
};
