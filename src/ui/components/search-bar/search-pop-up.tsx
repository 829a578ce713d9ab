/*
 * Draws the entries of the pop-up model as a list below the search field, as wide as its anchor.
 * It keeps no state: the highlight and the actions of each row come with its entry.
 */
import { Icon } from "#ui/components/icons/icon.tsx";
import { ClickableDiv, Div, Span } from "#ui/elements/elements.ts";
import type { ShownEntry } from "./pop-up-model.ts";

/**
 * Pressing a part of the list that can't take the focus would otherwise blur the field, which
 * closes the list. The note for no entries shows up only when browsing, as empty suggestions
 * aren't opened.
 */
export const SearchPopUp = ({ entries }: { readonly entries: readonly ShownEntry[] }) => (
  <Div
    role="listbox"
    aria-label="Earlier searches"
    $anchoredAt={{ position: "bottom", gap: "xxs", width: "anchor" }}
    $backgroundColor="backgroundSecondary"
    $border={{ width: "xxs", radius: "m" }}
    $boxShadow
    // The field keeps the focus.
    onMouseDown={(event) => event.preventDefault()}
  >
    {entries.length === 0 && (
      <Div $padding="xs" $color="textMuted">
        No earlier searches
      </Div>
    )}
    {entries.map((entry) => (
      <SearchPopUpRow key={entry.id} {...entry} />
    ))}
  </Div>
);

/**
 * Rows are kept out of the tab order, because the arrow keys move the highlight while the focus
 * stays in the field.
 */
const SearchPopUpRow = ({ entry, kind, isHighlighted, pick, remove }: ShownEntry) => (
  <ClickableDiv
    role="option"
    aria-selected={isHighlighted}
    tabIndex={-1}
    $flex={{ verticalAlign: "center", gap: "xs" }}
    $padding={{ horizontal: "xs", vertical: "xxs" }}
    $backgroundColor={isHighlighted ? "optionHover" : { hover: "optionHover" }}
    $onClick={pick}
  >
    <Icon smallest $faded material={kind === "favorite" ? "star" : "history"} />
    <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }}>
      {entry.text}
    </Span>
    {entry.strictCase && <Span title="Match case">Aa</Span>}
    {entry.regExp && <Span title="Regular expression">.*</Span>}
    <Icon smallest material="close" aria-label="Remove" $tooltip="Remove" $onClick={remove} />
  </ClickableDiv>
);
