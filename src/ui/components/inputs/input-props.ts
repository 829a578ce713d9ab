import type { ChangeEvent, ComponentProps, FocusEvent, KeyboardEvent, ReactNode, Ref } from "react";

export type Field = HTMLInputElement & HTMLTextAreaElement;

export type InputIcon = ReactNode | ((state: { readonly isDirty: boolean }) => ReactNode);

/** The handle of an input for who has a reference to it. */
export type InputHandle = {
  readonly getValue: () => string;
  readonly setValue: (value?: string) => void;
  readonly focus: () => void;
  readonly blur: () => void;
  readonly select: () => void;
  readonly validate: () => void;
  /** Shows what is wrong with the text, which otherwise waits until the user has typed. */
  readonly setDirty: (dirty?: boolean) => void;
};

export type InputProps = Omit<
  ComponentProps<"input">,
  "defaultValue" | "onBlur" | "onChange" | "onFocus" | "onKeyDown" | "onSubmit" | "ref" | "value"
> & {
  readonly ref?: Ref<InputHandle> | undefined;
  /** Without it, the input keeps its text by itself. */
  readonly value?: string | undefined;
  readonly defaultValue?: string | undefined;
  readonly onChange?: ((value: string, event: ChangeEvent<Field>) => void) | undefined;
  /** Called on Enter, while the text is valid. An input that keeps its text by itself is empty then. */
  readonly onSubmit?: ((value: string, event: KeyboardEvent<Field>) => void) | undefined;
  readonly onFocus?: ((event: FocusEvent<Field>) => void) | undefined;
  readonly onBlur?: ((event: FocusEvent<Field>) => void) | undefined;
  readonly onKeyDown?: ((event: KeyboardEvent<Field>) => void) | undefined;
  readonly validators?: InputValidator | readonly InputValidator[] | undefined;
  /** Blanks around the text don't count, except for `onChange`. */
  readonly trim?: boolean | undefined;
  readonly multiLine?: boolean | undefined;
  /** The least height, in lines. */
  readonly rows?: number | undefined;
  /** The greatest height, in lines. */
  readonly maxRows?: number | undefined;
  readonly theme?: "round" | "round-black" | undefined;
  readonly iconLeft?: InputIcon | undefined;
  readonly iconRight?: InputIcon | undefined;
  readonly contentLeft?: ReactNode;
  readonly contentRight?: ReactNode;
  readonly autoSelectOnFocus?: boolean | undefined;
  readonly blurOnEnter?: boolean | undefined;
  readonly dirty?: boolean | undefined;
  readonly showValidationLine?: boolean | undefined;
  readonly shrinkable?: boolean | undefined;
  /** Lets keyboard shortcuts find the field. */
  readonly focusableId?: string | undefined;
};

/** Checks what is typed into an `Input`. */
export type InputValidator = {
  /** Answers at once, or by a promise that is rejected, or fulfilled with false, for what is wrong. */
  readonly validate: (value: string, props: InputProps) => boolean | PromiseLike<unknown>;
  /** Without it, a rejection tells what is wrong. */
  readonly message?: string | ((value: string, props: InputProps) => string) | undefined;
  /** Milliseconds without typing before the check begins, for one that takes its time. */
  readonly debounce?: number | undefined;
};
