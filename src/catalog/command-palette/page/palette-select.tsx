import { useInject } from "#core/container/components/use-inject.ts";
import { applySearchFilter } from "#core/utilities/texts/search.ts";
import { Select, type SelectProps } from "#ui/components/select/select.tsx";
import { closeCommandPaletteInjectionToken } from "../contracts.ts";

/** All words that are typed have to be found, in whatever order. */
const hasWords = ({ label }: { readonly label: string }, searchText: string) =>
  applySearchFilter({ items: [label], searchText, searchFilters: [(text) => text] }).length > 0;

/** The search field of the palette, whose list stays open. */
export const PaletteSelect = <Item,>({ ...props }: SelectProps<Item>) => {
  const close = useInject(closeCommandPaletteInjectionToken);

  return (
    <Select
      menuClass="command-palette-select"
      menuIsOpen
      autoFocus
      escapeClearsValue={false}
      filterOption={hasWords}
      components={{ DropdownIndicator: null, IndicatorSeparator: null } as never}
      onKeyDown={(event) => {
        if (event.key === "Escape") {
          event.preventDefault();
          event.stopPropagation();
          close();
        }
      }}
      {...props}
    />
  );
};
