/*
 * Shows options as rows and reports the id of the one that is clicked. `SingleSelect` and
 * `MultiSelect` are thin fronts of `ListBox`, which knows only a list of selected ids and one
 * callback. The selection belongs to the caller, so the ticks move only when he passes another
 * `selected`.
 */
import type { ComponentProps } from "react";
import { CheckIcon } from "#ui/components/icons/named-icons.tsx";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";

// Lists of a few options that are all in view. They also serve as rows of a menu.

type Option = { readonly id: string; readonly label: string };

/**
 * These names are DOM events in React, and would clash with callbacks that take an id.
 */
type ListBoxProps = Omit<ComponentProps<typeof Div>, "onSelect" | "onToggle"> & {
  readonly options: readonly Option[];
};

const ListBox = ({
  options,
  selected,
  onPick,
  ...props
}: ListBoxProps & {
  readonly selected: readonly string[];
  readonly onPick: (id: string) => void;
}) => (
  <Div role="listbox" $flex={{ direction: "vertical" }} {...props}>
    {options.map(({ id, label }) => {
      // A selected id without an option is simply not seen.
      const isSelected = selected.includes(id);

      return (
        <ClickableDiv
          key={id}
          role="option"
          aria-selected={isSelected}
          $flex={{ verticalAlign: "center", gap: "xs" }}
          $padding={{ vertical: "xxs", horizontal: "xs" }}
          $border={{ radius: "s" }}
          $backgroundColor={{ hover: "optionHover" }}
          $color={isSelected ? "textHighlight" : "textDefault"}
          $onClick={() => onPick(id)}
        >
          <CheckIcon $size="m" $visuallyHidden={!isSelected} />
          <Div $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }}>
            {label}
          </Div>
        </ClickableDiv>
      );
    })}
  </Div>
);

/** One of a few options. */
export const SingleSelect = ({
  selected,
  onSelect,
  ...props
}: ListBoxProps & {
  readonly selected?: string | undefined;
  /**
   * Also called for the option that is already selected.
   */
  readonly onSelect: (id: string) => void;
}) => <ListBox {...props} selected={selected === undefined ? [] : [selected]} onPick={onSelect} />;

/** Any of a few options. */
export const MultiSelect = ({
  onToggle,
  ...props
}: ListBoxProps & {
  readonly selected: readonly string[];
  /**
   * Gets only the clicked id, not the new selection: with "a" and "b" selected, a click on "b"
   * gives "b", and the caller has to take it out.
   */
  readonly onToggle: (id: string) => void;
}) => <ListBox aria-multiselectable {...props} onPick={onToggle} />;
