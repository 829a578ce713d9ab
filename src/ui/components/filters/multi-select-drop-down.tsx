/*
 * Lets users narrow something down to some of its options, through a button that names the present
 * choice and a list that opens below it. The caller owns the selection, and the component keeps
 * only whether the list is open. An empty selection means all options: it is spelled out as all of
 * them for drawing, and a full set is turned back into an empty one before it is reported.
 */
import { type ComponentProps, useState } from "react";
import { ArrowDropDownIcon } from "#ui/components/icons/named-icons.tsx";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import { ClickableDiv, Div } from "#ui/elements/elements.ts";

type Option = { readonly id: string; readonly label: string };

type Picking = {
  readonly options: readonly Option[];
  /** None stands for all. */
  readonly selected: readonly string[];
  readonly onChange: (selected: readonly string[]) => void;
  readonly allLabel: string;
};

/**
 * Counts the row for "all" too: 11 options make 12 rows and fit, while 12 options make 13 and
 * scroll.
 */
const rowLimit = 12;

/**
 * Keeps the order of the options, not that of the selection, and drops selected ids that no option
 * has.
 */
const getPicked = ({ options, selected }: Picking) =>
  options.filter(({ id }) => selected.length === 0 || selected.includes(id));

/** Narrows something to some of the options: "Running +2". */
export const MultiSelectDropDown = ({
  options,
  selected,
  onChange,
  allLabel,
  ...props
}: Omit<ComponentProps<typeof Div>, "onChange"> & Picking) => {
  const [isOpen, setIsOpen] = useState(false);
  const picking = { options, selected, onChange, allLabel };
  const picked = getPicked(picking);
  // With Running, Pending and Failed as options and the last two selected, the button reads
  // "Pending +1". If all or none are picked, it shows allLabel.
  const isNarrowed = picked.length > 0 && picked.length < options.length;

  return (
    <Div
      $anchor
      $onOutsideClick={() => setIsOpen(false)}
      onKeyDown={(event) => {
        // An open list uses up the Escape, so that a surrounding dialog does not close with it.
        // With the list closed, the key passes on.
        if (event.key === "Escape" && isOpen) {
          event.stopPropagation();
          setIsOpen(false);
        }
      }}
      {...props}
    >
      <ClickableDiv
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        $flex={{ verticalAlign: "center", gap: "xxs" }}
        $height="xl"
        $padding={{ horizontal: "xs" }}
        $border={{ width: "xxs", radius: "s", color: { normal: "grey30", hover: "grey25" } }}
        $backgroundColor="grey100"
        $color={{ hover: "textHighlight" }}
        $font={{ size: "xs", noWrap: true }}
        $onClick={() => setIsOpen(!isOpen)}
      >
        <Div $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }}>
          {isNarrowed ? picked[0]?.label : allLabel}
        </Div>
        {isNarrowed && picked.length > 1 && `+${picked.length - 1}`}
        <ArrowDropDownIcon $size="m" />
      </ClickableDiv>
      {isOpen && <OptionList {...picking} close={() => setIsOpen(false)} />}
    </Div>
  );
};

const OptionList = ({ close, ...picking }: Picking & { readonly close: () => void }) => {
  const { options, onChange, allLabel } = picking;
  const pickedIds = getPicked(picking).map(({ id }) => id);
  const isScrolling = options.length + 1 > rowLimit;

  // A full set becomes [], which also holds for picking the sole option there is.
  const pick = (ids: readonly string[]) => onChange(ids.length === options.length ? [] : ids);
  // Keeps an id if it is either picked or the toggled one, but not both. With Pending picked,
  // toggling Failed gives Pending and Failed, and toggling Pending gives [], which stands for all
  // again.
  const toggle = (toggled: string) =>
    pick(options.map(({ id }) => id).filter((id) => pickedIds.includes(id) !== (id === toggled)));

  return (
    <Div
      role="listbox"
      aria-multiselectable
      aria-label={allLabel}
      $anchoredAt={{ position: "bottom span-right", gap: "4xs" }}
      $flex={{ direction: "vertical" }}
      $padding="4xs"
      $backgroundColor="grey100"
      $border={{ width: "xxs", radius: "m", color: "grey30" }}
      $boxShadow
      $width={{ min: { units: 20 } }}
      $overflow={{ x: "hidden", y: isScrolling ? "auto" : "hidden" }}
      {...(isScrolling && { $style: { maxHeight: `calc(var(--unit) * ${2.75 * rowLimit})` } })}
    >
      <OptionRow
        label={allLabel}
        isPicked={pickedIds.length === options.length}
        onTick={() => pick([])}
        onPick={() => pick([])}
      />
      {options.map(({ id, label }) => (
        <OptionRow
          key={id}
          label={label}
          isPicked={pickedIds.includes(id)}
          onTick={() => toggle(id)}
          onPick={() => {
            // Picking a single option by its name finishes the choice and closes the list. Ticking
            // boxes leaves it open for more, and so does the row for all.
            pick([id]);
            close();
          }}
        />
      ))}
    </Div>
  );
};

/** The box toggles the option, and its name picks it alone. */
const OptionRow = ({
  label,
  isPicked,
  onTick,
  onPick,
}: {
  readonly label: string;
  readonly isPicked: boolean;
  readonly onTick: () => void;
  readonly onPick: () => void;
}) => (
  <Div
    role="option"
    aria-selected={isPicked}
    $flex={{ verticalAlign: "center", gap: "xs" }}
    $flexChild="fixed"
    $padding={{ horizontal: "xs" }}
    $backgroundColor={{ hover: "optionHover" }}
    $font={{ size: "xs", noWrap: true }}
  >
    <Checkbox checked={isPicked} aria-label={label} $onClick={onTick} />
    <ClickableDiv $flexChild $padding={{ vertical: "3xs" }} $onClick={onPick}>
      {label}
    </ClickableDiv>
  </Div>
);
