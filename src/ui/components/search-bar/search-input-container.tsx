/*
 * Joins a search field with its controls, an optional list of earlier searches and navigation
 * beside it. The text lives in the caller's `searchText`; typing writes it there, then tells the
 * pop-up model, then the caller. Key presses go to the model before they reach the input, and
 * those it consumes stop there. Key releases are reported to the caller only when the press was
 * seen here too.
 */
import { type IObservableValue, runInAction } from "mobx";
import { observer } from "mobx-react";
import {
  type ChangeEvent,
  type ComponentProps,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { toRegExp } from "#core/utilities/texts/search.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import type { InputHandle } from "#ui/components/inputs/input-props.ts";
import { SearchInput, type SearchInputProps } from "#ui/components/inputs/search-input.tsx";
import { inputValidator } from "#ui/components/inputs/validators.ts";
import { Div } from "#ui/elements/elements.ts";
import { createPopUpModel } from "./pop-up-model.ts";
import type { SearchLibrary } from "./search-library.ts";
import { SearchPopUp } from "./search-pop-up.tsx";

type SearchInputContainerProps = Omit<ComponentProps<typeof Div>, "ref" | "onChange" | "onKeyUp"> &
  Pick<SearchInputProps, "onClear" | "onKeyUp" | "placeholder" | "focusableId" | "disabled"> & {
    readonly ref?: Ref<{ readonly focus: () => void }> | undefined;
    readonly searchText: IObservableValue<string>;
    /** Whether the text is a regular expression. The field says so if it can't be one. */
    readonly regExp?: IObservableValue<boolean> | undefined;
    /** Called after the text has changed. */
    readonly onChange?: ((text: string, event: ChangeEvent) => void) | undefined;
    /** Stands before the text: `<StrictCaseToggle state={strictCase} />` */
    readonly toolbar?: ReactNode;
    /** Stands after the field: `<SearchNavigation … />` */
    readonly navigation?: ReactNode;
    /** Offers earlier searches, and a star to keep the current one. */
    readonly library?: SearchLibrary | undefined;
    readonly inputClassName?: string | undefined;
  };

/**
 * Used only while `regExp` is on, since any text will do for a plain search.
 */
const isRegExpValidator = inputValidator({
  message: "This is no regular expression",
  validate: (text) => toRegExp(text) !== undefined,
});

/** The search field of a toolbar. */
export const SearchInputContainer = observer(
  ({
    ref,
    searchText,
    regExp,
    onChange,
    onClear,
    onKeyUp,
    placeholder = "Search to filter...",
    toolbar,
    navigation,
    library,
    focusableId,
    disabled,
    inputClassName,
    ...props
  }: SearchInputContainerProps) => {
    const field = useRef<InputHandle>(null);
    // Made once for the life of the component: a library that is passed or exchanged in a later
    // render isn't taken up. It has to be built on the same `searchText`, because the suggestions
    // are filtered by the library's current search.
    const [popUp] = useState(() => library && createPopUpModel(library));
    // A ref, as nothing drawn depends on it and a key press needn't render again.
    const pressedKey = useRef<string>(undefined);
    // Callers get nothing but `focus`, which looks the field up when called and does nothing while
    // there is none.
    useImperativeHandle(ref, () => ({ focus: () => field.current?.focus() }));

    /** The user goes on typing after a click on a control in the field. */
    const holdFocus = (controls: ReactNode) => (
      <Div
        $flex={{ verticalAlign: "center", gap: "xxs" }}
        $flexChild="fixed"
        onClick={(event) => {
          // The click bubbles up to here after the control inside has had it, and elements further
          // out no longer see it.
          event.preventDefault();
          event.stopPropagation();
          field.current?.focus();
        }}
      >
        {controls}
      </Div>
    );

    // The controls and the list lie inside the anchor, so moving the focus among them isn't
    // leaving. Going elsewhere, even to the navigation, records the search and closes the list; so
    // does a blur without a new target, as `contains(null)` is false.
    return (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} {...props}>
        <Div
          $anchor
          onBlur={({ currentTarget, relatedTarget }) =>
            currentTarget.contains(relatedTarget) || popUp?.left()
          }
          onKeyDownCapture={(event) => {
            // Noted in the capture phase, before anything inside can handle the key or stop the
            // event.
            pressedKey.current = event.key;

            // Without this, an arrow key that moves the highlight would also move the caret in the
            // text.
            if (popUp?.pressed(event.key) === "consumed") {
              event.preventDefault();
              event.stopPropagation();
            }
          }}
        >
          <SearchInput
            ref={field}
            showSearchIcon={false}
            value={searchText.get()}
            validators={regExp?.get() ? isRegExpValidator : undefined}
            placeholder={placeholder}
            focusableId={focusableId}
            disabled={disabled}
            className={inputClassName}
            onKeyUp={(event) => {
              // A menu or dialog that closes by a key gives the focus back before the user lets go of it.
              if (event.key === pressedKey.current) {
                // One press allows one report. Only the latest key counts: if A and then B go
                // down, the release of A is dropped and that of B is reported.
                pressedKey.current = undefined;
                onKeyUp?.(event);
              }
            }}
            onClear={onClear}
            onChange={(text, event) => {
              // Set first, so that the model and `onChange` already find the new text in
              // `searchText`.
              runInAction(() => searchText.set(text));
              popUp?.typed(text);
              onChange?.(text, event);
            }}
            contentLeft={toolbar && holdFocus(toolbar)}
            contentRight={
              popUp &&
              holdFocus(
                <Icon
                  smallest
                  material={popUp.isFavorite.get() ? "star" : "star_outline"}
                  aria-label="Favorite"
                  aria-pressed={popUp.isFavorite.get()}
                  $tooltip={popUp.isFavorite.get() ? "Forget this search" : "Keep this search"}
                  $disabled={disabled || !popUp.canToggleFavorite.get()}
                  $onClick={popUp.toggleFavorite}
                />,
              )
            }
          />
          {popUp?.isOpen.get() && <SearchPopUp entries={popUp.shownEntries.get()} />}
        </Div>
        {navigation}
      </Div>
    );
  },
);
