/*
 * Holds a mode and a highlighted index, and derives the visible list from these and the library.
 * Favorites and history are merged into `listed`, on which both `isOpen` and `shownEntries` rest.
 * Typing and keys change the mode and the highlight, while picking, recording and removing are
 * passed to the library. `typed` looks at its text only to tell empty from not empty: the filter
 * reads the library's current search, so both have to come from the same field.
 */
import { isEqual } from "es-toolkit";
import { action, computed, observable } from "mobx";
import type { SearchEntry, SearchLibrary } from "./search-library.ts";

type ListedEntry = { readonly entry: SearchEntry; readonly kind: "favorite" | "history" };

export type ShownEntry = ListedEntry & {
  /**
   * Made of the kind, both settings and the text, as in "history:false:true:error", so one text
   * with different settings gives separate rows.
   */
  readonly id: string;
  readonly isHighlighted: boolean;
  readonly pick: () => void;
  readonly remove: () => void;
};

export type PopUpModel = ReturnType<typeof createPopUpModel>;

/** The list of earlier searches below a search bar, and what keys do to it. */
export const createPopUpModel = (library: SearchLibrary) => {
  const state = observable({
    /** "browse" lists all, "suggest" those that contain what is typed. */
    mode: "closed" as "closed" | "browse" | "suggest",
    highlight: undefined as number | undefined,
  });

  // Searches are compared with their settings: "error" with matching case stays in the history
  // even if "error" without it is a favorite. The filter itself ignores case whatever the
  // settings.
  const listed = computed((): readonly ListedEntry[] => {
    const current = library.current.get();
    const typed = current?.text.toLowerCase() ?? "";
    const favorites = library.favorites.get();
    const all = [
      ...favorites.map((entry) => ({ entry, kind: "favorite" as const })),
      ...library.history
        .get()
        .filter((entry) => !favorites.some((favorite) => isEqual(favorite, entry)))
        .map((entry) => ({ entry, kind: "history" as const })),
    ];

    return state.mode === "suggest"
      ? all.filter(
          ({ entry }) => entry.text.toLowerCase().includes(typed) && !isEqual(entry, current),
        )
      : all;
  });

  // Browsing shows even an empty list, because the user asked for it; suggestions without a match
  // stay out of the way.
  const isOpen = computed(
    () => state.mode === "browse" || (state.mode === "suggest" && listed.get().length > 0),
  );

  const close = action(() => Object.assign(state, { mode: "closed", highlight: undefined }));

  const record = () => {
    const current = library.current.get();

    if (current) {
      library.record(current);
    }
  };

  const pick = action((entry: SearchEntry) => {
    library.apply(entry);
    library.record(entry);
    close();
  });

  const shownEntries = computed((): readonly ShownEntry[] =>
    listed.get().map(({ entry, kind }, index) => ({
      id: [kind, entry.regExp, entry.strictCase, entry.text].join(":"),
      entry,
      kind,
      isHighlighted: index === state.highlight,
      pick: () => pick(entry),
      remove: action(() => {
        library.remove(entry);
        // The highlight is an index, which could point to another row once this one is gone.
        state.highlight = undefined;
      }),
    })),
  );

  const moveHighlight = (step: 1 | -1) => {
    // While the list is closed, `listed` holds all entries, just as it does in "browse", so the
    // count already fits the list about to open.
    const count = listed.get().length;

    if (count === 0) {
      return "passed-on";
    }

    // Without a highlight, the first step down lands on index 0 and the first step up on the last
    // one.
    const start = step === 1 ? -1 : count;
    const next = (state.highlight ?? start) + step;
    state.mode = isOpen.get() ? state.mode : "browse";
    // Adding the count keeps the remainder from being negative: going up from 0 in a list of 3
    // gives (-1 + 3) % 3 = 2.
    state.highlight = (next + count) % count;

    return "consumed";
  };

  const isFavorite = computed(() => {
    const current = library.current.get();

    return current !== undefined && library.isFavorite(current);
  });

  // A favorite can be dropped even when there is no room for another.
  const canToggleFavorite = computed(
    () => library.current.get() !== undefined && (isFavorite.get() || library.canAddFavorite.get()),
  );

  return {
    isOpen,
    shownEntries,
    isFavorite,
    canToggleFavorite,
    toggleFavorite: action(() => {
      const current = library.current.get();

      if (current && canToggleFavorite.get()) {
        library.toggleFavorite(current);
      }
    }),
    toggleOpen: action(() => {
      if (isOpen.get()) {
        close();
      } else {
        state.mode = "browse";
      }
    }),
    typed: action((text: string) =>
      Object.assign(state, { mode: text ? "suggest" : "closed", highlight: undefined }),
    ),
    left: action(() => {
      // Leaving the field counts as having made the search, as Enter does.
      record();
      close();
    }),
    /** Tells whether the key has done its work, so that nobody else should act on it. */
    pressed: action((key: string): "consumed" | "passed-on" => {
      switch (key) {
        case "Enter": {
          const highlighted = isOpen.get()
            ? shownEntries.get().find((entry) => entry.isHighlighted)
            : undefined;

          if (highlighted) {
            highlighted.pick();
          } else {
            record();
            close();
          }

          // Passed on even after a pick, so that the field's own handling of Enter still runs.
          return "passed-on";
        }
        case "Escape": {
          // Read before closing, which would make it false. So the first Escape closes the list
          // and the next one goes on to others.
          const wasOpen = isOpen.get();
          close();

          return wasOpen ? "consumed" : "passed-on";
        }
        case "ArrowDown":
          return moveHighlight(1);
        case "ArrowUp":
          return moveHighlight(-1);
        default:
          return "passed-on";
      }
    }),
  };
};
