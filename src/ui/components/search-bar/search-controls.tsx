import { type IObservableValue, runInAction } from "mobx";
import { observer } from "mobx-react";
import { Icon, type IconProps } from "#ui/components/icons/icon.tsx";
import { Div } from "#ui/elements/elements.ts";

type ToggleProps = { readonly state: IObservableValue<boolean> };

const getToggle = (icon: IconProps) =>
  observer(({ state }: ToggleProps) => (
    <Icon
      small
      role="switch"
      aria-checked={state.get()}
      active={state.get()}
      {...icon}
      $onClick={() => runInAction(() => state.set(!state.get()))}
    />
  ));

export const StrictCaseToggle = getToggle({
  svg: "case-sensitive",
  "aria-label": "Match case",
  $tooltip: "Match case",
});

export const RegExpEnabledToggle = getToggle({
  svg: "regex",
  "aria-label": "Use regular expression",
  $tooltip: "Use regular expression",
});

/** On, only what is found is left of a text. Off, it is marked in it. */
export const FilterOrSearchToggle = getToggle({
  material: "filter_alt",
  "aria-label": "Show only what is found",
  $tooltip: "Show only what is found",
});

/** How much was found, and the ways to the next and to the one before. */
export const SearchNavigation = ({
  searchResultCount,
  searchResultActiveIndex,
  isIncomplete = false,
  isShown = true,
  onNextSearchResult,
  onPrevSearchResult,
}: {
  readonly searchResultCount: number;
  readonly searchResultActiveIndex?: number | undefined;
  /** Some of the text is still on its way. */
  readonly isIncomplete?: boolean;
  /** While it is not, its room stays. */
  readonly isShown?: boolean;
  readonly onNextSearchResult: () => void;
  readonly onPrevSearchResult: () => void;
}) => {
  const $disabled = searchResultCount === 0;

  return (
    <Div
      $flex={{ verticalAlign: "center", gap: "xxs" }}
      $flexChild="fixed"
      $style={{ visibility: isShown ? "visible" : "hidden" }}
    >
      <Div $font={{ size: "xs", noWrap: true }} role="status">
        {searchResultActiveIndex === undefined || $disabled
          ? searchResultCount
          : `${searchResultActiveIndex + 1}/${searchResultCount}`}
        {isIncomplete && " …"}
      </Div>
      <Icon
        small
        material="keyboard_arrow_up"
        aria-label="Previous"
        $tooltip="Previous"
        {...{ $disabled }}
        $onClick={onPrevSearchResult}
      />
      <Icon
        small
        material="keyboard_arrow_down"
        aria-label="Next"
        $tooltip="Next"
        {...{ $disabled }}
        $onClick={onNextSearchResult}
      />
    </Div>
  );
};
