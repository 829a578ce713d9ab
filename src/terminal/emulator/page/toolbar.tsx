/*
 * Draws the terminal's toolbar with its search field and whatever children it is given. Typing,
 * Enter and the arrows all go through `find`, which searches in the emulator; the counts come back
 * through `onDidChangeResults` and are shown beside the field. Escape hands the keyboard back to
 * the terminal.
 */
import { observable } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, useEffect, useState } from "react";
import { getInjectable } from "#core/container/injectable.ts";
import { cssVar } from "#core/utilities/page/css-var.ts";
import { onEnter, onKeyboardShortcut } from "#core/utilities/page/keyboard.ts";
import { toRegExp } from "#core/utilities/texts/search.ts";
import {
  RegExpEnabledToggle,
  SearchNavigation,
  StrictCaseToggle,
} from "#ui/components/search-bar/search-controls.tsx";
import { SearchInputContainer } from "#ui/components/search-bar/search-input-container.tsx";
import {
  Toolbar,
  ToolbarItems,
  ToolbarResizableSeparator,
} from "#ui/components/toolbar/toolbar.tsx";
import { type SearchResults, TerminalToolbar, terminalSearchInputId } from "../contracts.ts";

/**
 * An index of -1 stands for no active match, since 0 would be the first one.
 */
const noResults: SearchResults = { resultIndex: -1, resultCount: 0 };

/**
 * Read anew for each search, so the marks take on the colours of the current theme at the next
 * one.
 */
const getDecorations = () => {
  const variables = cssVar(document.documentElement);
  const primary = variables.get("--primary").toString();

  return {
    activeMatchBackground: primary,
    activeMatchColorOverviewRuler: primary,
    matchOverviewRuler: variables.get("--colorVague").toString(),
  };
};

const TerminalSearch = observer(
  ({ emulator, children }: ComponentProps<typeof TerminalToolbar>) => {
    // The initializer runs once per mounted toolbar, so the boxes outlast renders. The field and
    // the toggles change them directly, and `observer` draws again.
    const [search] = useState(() => ({
      text: observable.box(""),
      strictCase: observable.box(false),
      regExp: observable.box(false),
    }));
    const [results, setResults] = useState(noResults);

    // The returned function ends the listening when the toolbar goes or gets another emulator.
    // Without an emulator the effect returns undefined, which React accepts and the cast hides
    // from the types.
    useEffect(() => emulator?.onDidChangeResults(setResults) as () => void, [emulator]);

    // The direction is the name of the emulator's method, so both ways share the same checks and
    // options.
    const find = (direction: "findNext" | "findPrevious") => {
      const text = search.text.get();

      // The library would throw for what is no expression yet.
      if (text && (!search.regExp.get() || toRegExp(text))) {
        // Case and expression settings are read at the time of the call, so a changed toggle
        // counts from the next search on.
        emulator?.[direction](text, {
          regex: search.regExp.get(),
          caseSensitive: search.strictCase.get(),
          decorations: getDecorations(),
        });
      } else {
        emulator?.clearSearchDecorations();
        // Reset along with the marks, so that an old count does not stand beside text that was not
        // searched for.
        setResults(noResults);
      }
    };

    return (
      <Toolbar>
        <ToolbarItems>
          <SearchInputContainer
            focusableId={terminalSearchInputId}
            searchText={search.text}
            regExp={search.regExp}
            placeholder="Search in Terminal..."
            toolbar={
              <>
                <StrictCaseToggle state={search.strictCase} />
                <RegExpEnabledToggle state={search.regExp} />
              </>
            }
            navigation={
              <SearchNavigation
                isShown={search.text.get() !== ""}
                searchResultCount={results.resultCount}
                searchResultActiveIndex={results.resultIndex}
                onNextSearchResult={() => find("findNext")}
                onPrevSearchResult={() => find("findPrevious")}
              />
            }
            onChange={() => find("findNext")}
            onKeyUp={onEnter(() => find("findNext"))}
            onKeyDown={onKeyboardShortcut("escape", () => emulator?.focus())}
          />
          <ToolbarResizableSeparator />
          {children}
        </ToolbarItems>
      </Toolbar>
    );
  },
);

export const terminalToolbarInjectable = getInjectable({
  id: "terminal-toolbar",
  injectionToken: TerminalToolbar,
  // Gives out the component itself, so each place that shows it has its own search text and
  // settings.
  instantiate: () => TerminalSearch,
});
