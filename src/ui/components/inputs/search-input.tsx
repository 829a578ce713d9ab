/*
 * Wraps Input with a search icon, a clear button and clearing by Escape. The text stays with the
 * caller and comes in as value, while clearing goes through the handle of the inner Input.
 */
import { type ChangeEvent, type KeyboardEvent, useImperativeHandle, useRef } from "react";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Input } from "./input.tsx";
import type { Field, InputHandle, InputProps } from "./input-props.ts";

export type SearchInputProps = Omit<InputProps, "type"> & {
  readonly showSearchIcon?: boolean | undefined;
  /** Called before the text is emptied, by the clear button or by Escape. */
  readonly onClear?: (() => void) | undefined;
};

/** A field with a text to search for, which the caller keeps. */
export const SearchInput = ({
  ref,
  showSearchIcon = true,
  onClear,
  value = "",
  onChange,
  onKeyDown,
  className,
  contentRight,
  placeholder = "Search...",
  ...props
}: SearchInputProps) => {
  const own = useRef<InputHandle>(null);
  // The component needs the handle for itself, so the caller's ref is given the same one instead
  // of being passed down.
  useImperativeHandle(ref, () => own.current as InputHandle);

  const clear = () => {
    onClear?.();
    own.current?.setValue("");
    own.current?.focus();
  };

  return (
    <Input
      blurOnEnter={false}
      aria-label={placeholder}
      {...props}
      ref={own}
      className={cssNames("SearchInput", className)}
      placeholder={placeholder}
      value={value}
      onChange={(text: string, event: ChangeEvent<Field>) => onChange?.(text, event)}
      onKeyDown={(event: KeyboardEvent<Field>) => {
        onKeyDown?.(event);

        // Escape is used up only while there is text; with an empty field it travels on, for
        // instance to a surrounding dialog. A caller whose onKeyDown calls preventDefault keeps
        // the text.
        if (event.key === "Escape" && value !== "" && !event.defaultPrevented) {
          event.stopPropagation();
          clear();
        }
      }}
      iconLeft={showSearchIcon && <Icon smallest material="search" />}
      iconRight={
        value !== "" && (
          <Icon smallest interactive material="close" title="Clear" tabIndex={-1} onClick={clear} />
        )
      }
      contentRight={contentRight}
    />
  );
};
