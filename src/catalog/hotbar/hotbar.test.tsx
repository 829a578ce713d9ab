/*
 * Runs the hotbar in an application fake with one bookmark kind, and checks what the user would
 * see in the slots. The feature under test registers the kind and replaces the error notification
 * with a list, so refusals can be read from `told`. setUp starts the application and returns
 * shortcuts for adding and for reading slot texts. Both tests call setUp first, as it also empties
 * that list.
 */
import { expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import {
  addToHotbarInjectionToken,
  getHotbarItemKind,
  insertHotbarItemInjectionToken,
  isInHotbarInjectionToken,
  removeFromHotbarInjectionToken,
} from "./contracts.ts";
import { getHotbarItemKindInjectableBunch } from "./declaring/contracts.ts";
import { hotbarFeature } from "./page/feature.ts";
import { hotbarInjectable, slotCount } from "./page/state.ts";

const bookmarkKind = getHotbarItemKind<{ readonly url: string }>()("bookmark");
/**
 * Shared by the tests in this module, since the injectable below is declared once and closes over
 * it.
 */
const told: unknown[] = [];

const bookmarksFeature = getFeature({
  id: "bookmarks",
  register: (di) =>
    di.register(
      getHotbarItemKindInjectableBunch({
        kind: bookmarkKind,
        Component: ({ persistedData }) => persistedData.url,
      }),
      getInjectable({
        id: "tell",
        injectionToken: showErrorNotificationInjectionToken,
        // The token expects a function that returns another function, so an empty one is handed
        // back.
        instantiate: () => (message) => {
          told.push(message);

          return () => {};
        },
      }),
    ),
  dependencies: [hotbarFeature],
});

const setUp = async () => {
  told.length = 0;
  const application = getApplicationFakeForBusinessFeature({ feature: bookmarksFeature });
  const { di } = application;
  await application.startApplication();

  return {
    ...application,
    // "bookmarks" is the id of the feature, which is the scope that its kind belongs to. The same
    // scope has to be given wherever a token of the kind is injected here.
    add: (id: string) =>
      act(() =>
        di.inject(addToHotbarInjectionToken.for(bookmarkKind).for(["bookmarks"]))({
          id,
          persistedData: { url: `${id}.com` },
        }),
      ),
    // Gives one text per slot in page order, with "" for an empty one, so the index in the array
    // is the slot number.
    getSlots: () =>
      [...document.querySelectorAll(".Hotbar .slot")].map(({ textContent }) => textContent),
  };
};

it("keeps what is pinned in its place, until it is taken out", async () => {
  const { di, add, getSlots, restartApplication } = await setUp();
  const scopes = ["bookmarks"];
  await add("a");
  await add("b");
  await expect(add("a")).rejects.toThrow("already in the hotbar");

  await act(() => di.inject(removeFromHotbarInjectionToken.for(bookmarkKind).for(scopes))("a"));
  await act(() =>
    di
      .inject(hotbarInjectable)
      .move({ id: "b", kind: "bookmarks:bookmark" }, { slotNumber: 3, pageId: "first" }),
  );
  // Slot 0 is free since "a" was removed and "b" now sits in 3, so "c" goes to 0 and "d" to 1.
  await add("c");
  await add("d");
  // Two that would have one place change places.
  await act(() =>
    di
      .inject(hotbarInjectable)
      .move({ id: "d", kind: "bookmarks:bookmark" }, { slotNumber: 0, pageId: "first" }),
  );
  // The slots are read only after a restart, so the expectation also covers that places and data
  // are persisted.
  await restartApplication();

  // "d" took 0 from "c", which got 1 in return; "b" stayed in 3, and 2 and 4 are empty.
  expect(getSlots().slice(0, 5)).toEqual(["d.com", "c.com", "", "b.com", ""]);
  const isPinned = di.inject(isInHotbarInjectionToken.for(bookmarkKind).for(scopes));
  expect([await isPinned("a"), await isPinned("b")]).toEqual([false, true]);
});

it("tells why something can't be pinned, and has room again in a new bank", async () => {
  const { di, add, getSlots } = await setUp();
  const insert = di.inject(insertHotbarItemInjectionToken);
  expect(await insert({ id: "a", kind: "gone:kind" })).toMatchObject({ error: "unknown-kind" });

  // The `<=` makes one attempt more than there are slots. The last one finds the bank full, and
  // its promise resolves all the same.
  for (let index = 0; index <= slotCount; index++) {
    await add(String(index));
  }

  // Exactly two messages: one for the kind that nobody declares, and one for the single item too
  // many.
  expect(told).toEqual([
    'Cannot add hotbar item with unknown kind "gone:kind"',
    "Cannot add hotbar item to a full bank. To add more items, create a new bank.",
  ]);

  await act(() => di.inject(hotbarInjectable).addBank());
  await add("new");
  // Only "new" is visible, so the added bank has become the current one and the full one is out of
  // sight.
  expect(getSlots().filter(Boolean)).toEqual(["new.com"]);

  const { removeBank, currentBankId } = di.inject(hotbarInjectable);
  // Removing the bank that is shown leads back to the first, with all its items still in place.
  await act(() => removeBank(currentBankId.get()));
  expect(getSlots().filter(Boolean)).toHaveLength(slotCount);
});
