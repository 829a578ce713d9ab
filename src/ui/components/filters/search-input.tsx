/*
 * Draws a search field with optional switches for case and regular expressions, and a button that
 * clears the text. The caller holds the text and both flags: typing, clearing and switching only
 * report the wanted value, and the field shows it once it comes back as a prop. The sole thing
 * kept here is a reference to the input, for giving the focus back.
 */
import { type ComponentProps, useRef } from "react";
import { CaseSensitiveIcon, CloseIcon, RegexIcon } from "#ui/components/icons/named-icons.tsx";
import { ToolbarToggleButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { Button, Div, Input } from "#ui/elements/elements.ts";

type SetFlag = (isOn: boolean) => void;

/**
 * The onChange of the Div is left out, since it takes a DOM event and the one here takes the text.
 */
type SearchInputProps = Omit<ComponentProps<typeof Div>, "onChange"> & {
  readonly value: string;
  readonly onChange: (text: string) => void;
  readonly placeholder?: string | undefined;
  readonly autoFocus?: boolean | undefined;
  readonly matchCase?: boolean | undefined;
  /** Without it, the user is not asked whether the case matters. */
  readonly onMatchCaseChange?: SetFlag | undefined;
  readonly regExp?: boolean | undefined;
  /** Without it, the user can't search by regular expressions. */
  readonly onRegExpChange?: SetFlag | undefined;
};

/** The search box of a list or view, which keeps the text and searches by it. */
export const SearchInput = ({
  value,
  onChange,
  placeholder,
  autoFocus,
  matchCase = false,
  onMatchCaseChange,
  regExp = false,
  onRegExpChange,
  ...props
}: SearchInputProps) => {
  const field = useRef<HTMLInputElement>(null);
  // Makes a click handler for a flag as it is in this render: with isOn true, it asks for false.
  // The click may have moved the focus to the button, so the field gets it back and the user can
  // go on typing.
  const toggle = (isOn: boolean, setFlag: SetFlag) => () => {
    setFlag(!isOn);
    field.current?.focus();
  };

  // The caller's props are spread last on the frame and win over those set here. A switch is drawn
  // only if its setter is given.
  return (
    <Div
      role="search"
      className="focus-frame"
      $flex={{ gap: "xs", verticalAlign: "center" }}
      $backgroundColor="grey100"
      $height="xl"
      $padding={{ horizontal: "xxs" }}
      $font={{ size: "xs" }}
      $color="grey20"
      $border={{ width: "xxs", radius: "s", color: { normal: "grey30", hover: "grey40" } }}
      {...props}
    >
      {(onMatchCaseChange || onRegExpChange) && (
        <Div $flex={{ gap: "xxs" }}>
          {onMatchCaseChange && (
            <ToolbarToggleButton
              Icon={CaseSensitiveIcon}
              iconSize="m"
              active={matchCase}
              $tooltip="Case-sensitive words matching"
              $onClick={toggle(matchCase, onMatchCaseChange)}
            />
          )}
          {onRegExpChange && (
            <ToolbarToggleButton
              Icon={RegexIcon}
              iconSize="m"
              active={regExp}
              $tooltip="Use regular expression"
              $onClick={toggle(regExp, onRegExpChange)}
            />
          )}
        </Div>
      )}
      <Input
        $ref={field}
        type="text"
        value={value}
        placeholder={placeholder}
        aria-label={placeholder}
        autoFocus={autoFocus}
        $flexChild="shrinkable"
        $backgroundColor="transparent"
        $color="textHighlight"
        onChange={({ currentTarget }) => onChange(currentTarget.value)}
        onKeyDown={(event) => {
          // The first Escape empties the text and stops there, so a surrounding dialog or panel
          // stays open. With "web" in the field it takes two: one to clear it, and one that passes
          // through to what is around. An empty field leaves the key alone.
          if (event.key === "Escape" && value !== "") {
            event.stopPropagation();
            onChange("");
          }
        }}
      />
      {value !== "" && (
        <Button
          aria-label="Clear the search"
          $tooltip="Clear the search"
          $flex={{ verticalAlign: "center" }}
          $color={{ normal: "grey20", hover: "textHighlight" }}
          $onClick={() => onChange("")}
        >
          <CloseIcon $size="m" />
        </Button>
      )}
    </Div>
  );
};
