/*
 * Draws the dialog in which the values of a filter are picked. The picks are a draft in local
 * state: toggling options, Select All and Clear change only this draft, and the caller learns of
 * it when Apply passes it to onApply. Reset, Cancel and Apply call their callback and then close
 * the popover. The search text is held by the dialog as well, because it fills the input and also
 * decides which values Select All takes.
 */
import { isEqual, upperCase } from "es-toolkit";
import type { IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { stopPropagation } from "#core/utilities/page/stop-propagation.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { MultiSelectList } from "#ui/components/select/multi-select-list.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";
import { useClosePopover } from "#ui/elements/plugins/popover.tsx";

/** A value that occurs, and how often it does. */
export type FilterOption = {
  /**
   * Matched against the picks with includes(), so an object counts as picked only if it is the
   * same reference.
   */
  readonly value: unknown;
  /**
   * Both shown and searched, while the picks themselves hold the value.
   */
  readonly label: string;
  readonly count?: number | undefined;
};

const OptionWithCount = ({ label, count }: Omit<FilterOption, "value">) => (
  // The menu would grow with its longest text.
  <Div $flex={{ gap: "xs" }} $style={{ width: 245 }}>
    <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }} title={label}>
      {label}
    </Span>
    <Span $flexChild="fixed" $color="textMuted" $style={{ marginLeft: "auto" }}>
      {count}
    </Span>
  </Div>
);

/**
 * Keeps no state: the search text and the picks come from the parent and go back to it. Input
 * changes are passed on only for the action "input-change", so that other actions of the select
 * leave the search text as it is.
 */
export const FilterByValueContent = ({
  values,
  selectedValues,
  onSelectionChange,
  placeholder = "Contains...",
  searchText,
  setSearchText,
}: {
  readonly values: readonly FilterOption[];
  readonly selectedValues: readonly unknown[];
  /**
   * Receives the complete new selection, which replaces the old one, and not just the option that
   * was toggled.
   */
  readonly onSelectionChange: (values: readonly unknown[]) => void;
  readonly placeholder?: string | undefined;
  readonly searchText: string;
  readonly setSearchText: (text: string) => void;
}) => (
  <Div onFocus={stopPropagation} onKeyDown={stopPropagation}>
    <MultiSelectList
      id="filter-by-value-multi-select"
      autoFocus
      placeholder={placeholder}
      minMenuHeight={132}
      maxMenuHeight={264}
      inputValue={searchText}
      onInputChange={(text, { action }) => action === "input-change" && setSearchText(text)}
      value={selectedValues}
      onChange={(selected) => onSelectionChange(selected.map(({ value }) => value))}
      options={values.map(({ value, label, count }) => ({
        value,
        label,
        isSelected: selectedValues.includes(value),
        Label: OptionWithCount,
        labelProps: { label, count },
      }))}
    />
  </Div>
);

type Props = {
  readonly values: IComputedValue<readonly FilterOption[]>;
  /** Nothing while the filter is off. */
  readonly selectedValues: ReadonlySet<unknown> | undefined;
  readonly title?: string | undefined;
  readonly onApply: (values: readonly unknown[]) => void;
  readonly onReset: () => void;
  readonly onOpen: () => void;
  readonly onCancel?: (() => void) | undefined;
};

/** Asks in a popover which values are of interest. */
export const FilterByValue = observer(
  ({ values, selectedValues, title = "Filter", onApply, onReset, onOpen, onCancel }: Props) => {
    const close = useClosePopover();
    // Copied once, when the dialog mounts. Later changes of the applied filter alter neither the
    // draft nor what Apply compares it with. A filter that is off starts as an empty list.
    const [initial] = useState(() => [...(selectedValues ?? [])]);
    const [selected, setSelected] = useState<readonly unknown[]>(initial);
    const [searchText, setSearchText] = useState("");
    // The empty dependency list makes this run on mount only. With onOpen in it, a parent that
    // passes a new closure on each render would have the opening told again and again.
    useEffect(onOpen, []);

    // What Select All puts into the draft, in place of the earlier picks. With the text "worker"
    // and the labels worker-1, worker-2 and control-plane, it is the first two; an empty text
    // matches every label.
    const matching = values
      .get()
      .filter(({ label }) => label.includes(searchText))
      .map(({ value }) => value);
    // Compares as sets, so that order does not count: [b, a] equals [a, b]. Select All is disabled
    // when it would change nothing, and Apply when the draft is back at what it started from.
    const isSelected = (wanted: readonly unknown[]) => isEqual(new Set(selected), new Set(wanted));

    // Makes the click handler of a button that ends the dialog. The callback runs before the
    // popover closes, and may be missing, as onCancel is optional.
    const answer = (act: (() => void) | undefined) => () => {
      act?.();
      close();
    };

    // Reset looks at the applied filter and not at the draft, so it stays disabled until something
    // has been applied, however much is picked.
    return (
      <Div
        role="dialog"
        aria-label={title}
        onKeyUp={stopPropagation}
        $flex={{ direction: "vertical", gap: "xs" }}
        $padding="s"
        $backgroundColor="backgroundPrimary"
        $border={{ width: "xxs", radius: "m", color: "grey30" }}
        $boxShadow
        $style={{ width: 350 }}
      >
        <Div $flex={{ gap: "xs", verticalAlign: "center" }}>
          <Span $font={{ bold: "600" }} $color="textHighlight">
            {upperCase(title)}
          </Span>
          <Button
            $color="link"
            $disabled={isSelected(matching)}
            $onClick={() => setSelected(matching)}
          >
            Select All ({matching.length})
          </Button>
          <Span $style={{ marginLeft: "auto" }}>Selected ({selected.length})</Span>
          <Button $color="link" $disabled={selected.length === 0} $onClick={() => setSelected([])}>
            Clear
          </Button>
        </Div>
        <FilterByValueContent
          values={values.get()}
          selectedValues={selected}
          onSelectionChange={setSelected}
          searchText={searchText}
          setSearchText={setSearchText}
        />
        <Div $flex={{ gap: "xs" }}>
          <PlainButton $disabled={selectedValues === undefined} $onClick={answer(onReset)}>
            Reset
          </PlainButton>
          <PlainButton $style={{ marginLeft: "auto" }} $onClick={answer(onCancel)}>
            Cancel
          </PlainButton>
          <PrimaryButton $disabled={isSelected(initial)} $onClick={answer(() => onApply(selected))}>
            Apply
          </PrimaryButton>
        </Div>
      </Div>
    );
  },
);
