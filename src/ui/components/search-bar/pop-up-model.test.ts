/*
 * Runs the pop-up model against a fake library, whose current search follows a text box and whose
 * changing methods are spies. The text and the spies are shared by the tests and reset before
 * each, while each test makes its own model.
 */
import { computed, observable, runInAction } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { createPopUpModel } from "./pop-up-model.ts";
import type { SearchEntry, SearchLibrary } from "./search-library.ts";

const getEntry = (text: string): SearchEntry => ({ text, strictCase: false, regExp: false });

const text = observable.box("");
/**
 * "error" is in both lists, to show that a favorite isn't listed again as history. No favorite can
 * be added, so only an existing one can be toggled.
 */
const library = {
  current: computed(() => (text.get() ? getEntry(text.get()) : undefined)),
  favorites: observable.box([getEntry("error")], { deep: false }),
  history: observable.box([getEntry("timeout"), getEntry("error")], { deep: false }),
  canAddFavorite: observable.box(false),
  isFavorite: (entry: SearchEntry) => entry.text === "error",
  record: vi.fn(),
  apply: vi.fn(),
  remove: vi.fn(),
  toggleFavorite: vi.fn(),
} satisfies SearchLibrary;

const createModel = () => {
  const model = createPopUpModel(library);

  return {
    ...model,
    type: (typed: string) => {
      runInAction(() => text.set(typed));
      model.typed(typed);
    },
    // Gives nothing while the list is closed, and marks the highlighted row with "> ".
    getShown: () =>
      model.isOpen.get()
        ? model.shownEntries
            .get()
            .map(({ entry, isHighlighted }) => `${isHighlighted ? "> " : ""}${entry.text}`)
        : undefined,
  };
};

beforeEach(() => {
  vi.clearAllMocks();
  runInAction(() => text.set(""));
});

it("suggests earlier searches that contain what is typed", () => {
  const model = createModel();

  model.type("o");
  expect(model.getShown()).toEqual(["error", "timeout"]);

  // The only match is the search being typed, which is left out, so the list closes and Enter
  // records the text instead of picking a row.
  model.type("timeout");
  expect(model.getShown()).toBeUndefined();
  expect(model.pressed("Enter")).toBe("passed-on");
  expect(library.record).toHaveBeenCalledExactlyOnceWith(getEntry("timeout"));
});

it("lets keys pick an earlier search, and Escape only close the list", () => {
  const model = createModel();

  // On a closed list, ArrowUp opens it and starts from the end. ArrowDown then wraps from the last
  // row to the first.
  expect(model.pressed("ArrowUp")).toBe("consumed");
  expect(model.getShown()).toEqual(["error", "> timeout"]);
  expect(model.pressed("ArrowDown")).toBe("consumed");
  expect(model.getShown()).toEqual(["> error", "timeout"]);

  model.pressed("Enter");
  expect(library.apply).toHaveBeenCalledExactlyOnceWith(getEntry("error"));

  model.toggleOpen();
  expect(model.pressed("Escape")).toBe("consumed");
  expect(model.pressed("Escape")).toBe("passed-on");
});

it.each([
  ["", false],
  ["error", true],
  ["timeout", false],
])("once there are enough favorites, lets %j be toggled: %s", (typed, canToggle) => {
  const model = createModel();
  model.type(typed);

  model.toggleFavorite();

  expect(library.toggleFavorite).toHaveBeenCalledTimes(canToggle ? 1 : 0);
});
