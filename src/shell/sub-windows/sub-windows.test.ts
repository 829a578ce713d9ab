/*
 * Opens, names, closes and lists sub-windows of one kind in the application from the fixture, and
 * checks the rules for their ids and titles. Every test gets a fresh application with that kind
 * registered under the feature "pods". Calls made through `window` act as the application window,
 * and those through `page()` of an opened window act as that sub-window. The last few tests need
 * no window: they check how keys and search parameters are read, and which names a kind may have.
 */
import { runInAction } from "mobx";
import { beforeEach, expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { connectionEnded } from "#desktop/connection/peer.ts";
import { startApplication } from "./application.fixture.ts";
import { subWindowOpeningUseChannel } from "./channels.ts";
import {
  closeAnySubWindowInjectionToken,
  nameSubWindowInjectionToken,
  parseSubWindowKey,
  parseSubWindowSearchParams,
  retitleSubWindowInjectionToken,
  subWindowOpeningInjectionToken,
  subWindowStorageKeySegmentsInjectionToken,
  subWindowsInjectionToken,
} from "./contracts.ts";
import { getSubWindowKind } from "./kinds/contracts.ts";
import { getSubWindowKindInjectableBunch } from "./kinds/declaring/contracts.ts";
import { openSubWindowsInjectable } from "./main/open-sub-windows.ts";

const logs = getSubWindowKindInjectableBunch({
  kind: getSubWindowKind<{ readonly pod: string }>()("logs"),
  Component: () => null,
  configuration: {
    title: ({ pod }) => `Logs of ${pod}`,
    defaultWidth: 600,
    defaultHeight: 400,
    minWidth: 200,
    minHeight: 100,
  },
});

let application: Awaited<ReturnType<typeof startApplication>>;

// Names and open windows are state of the application, so sharing one between tests would let them
// influence each other.
beforeEach(async () => {
  application = await startApplication(
    getFeature({ id: "pods", register: (di) => di.register(logs) }),
  );
});

/**
 * The id doubles as the pod, so the window opened for "a" is called "Logs of a".
 */
const open = (id: string, options = {}) =>
  application.window.inject(logs.openSubWindow)({ id, params: { pod: id }, ...options });

const titles = async () =>
  (await application.window.inject(subWindowsInjectionToken)()).map(({ title }) => title);

it("opens one window for an id, however often it is asked for at once", async () => {
  const { opened } = application;

  // Two of these three ask for "a" before its window exists, and both must end up with the same
  // one.
  await Promise.all([open("a", { atCursor: true }), open("a"), open("b")]);
  await open("a", { placement: { bounds: { x: 50 } } });

  expect(await titles()).toEqual(["Logs of a", "Logs of b"]);
  // The later request changes x to 50 and leaves y at 8, where the first request had put it, so
  // the existing window was moved rather than replaced.
  expect(opened.map((window) => window.layout.get()?.bounds)).toEqual([
    { x: 50, y: 8, width: 600, height: 400 },
    { x: 0, y: 0, width: 600, height: 400 },
  ]);
});

it("forgets a window that failed to open, and tells why", async () => {
  application.loading.failure = new Error("no such page");

  // The failure reaches the caller, and the window must not stay behind in the list.
  await expect(open("a")).rejects.toThrow("no such page");

  expect(await titles()).toEqual([]);
});

it("takes it for no failure when a window is closed while it loads", async () => {
  // An ended connection is what loading meets when its window goes away, and it has to be told
  // apart from a real failure such as the one above.
  application.loading.failure = connectionEnded();

  await expect(open("a")).resolves.toBeUndefined();

  expect(await titles()).toEqual([]);
});

it("calls a window what it shows, until its user names it for good", async () => {
  const { window, opened } = application;
  const name = (text: string) =>
    window.inject(nameSubWindowInjectionToken)({ kind: "pods:logs", id: "a" }, text);
  // Called from the page of the window opened last, as only a window's own content retitles it.
  const retitle = (text: string) =>
    opened.at(-1)?.page().inject(retitleSubWindowInjectionToken)(text);
  await open("a");

  await retitle("nginx");
  expect(await titles()).toEqual(["nginx"]);

  // A title set by the page lasts as long as its window: opened anew, it starts from the kind's
  // title again.
  await opened[0]?.close();
  await open("a");
  expect(await titles()).toEqual(["Logs of a"]);

  await name("Mine");
  // A blank name doesn't take "Mine" away, and neither does the page's retitling after it.
  await name("  ");
  await retitle("nginx");
  expect(opened[1]?.layout.get()?.title).toBe("Mine");

  // Unlike the page's title, the user's name outlives the window and still wins over retitling.
  await opened[1]?.close();
  await open("a");
  await retitle("nginx");
  expect(opened[2]?.layout.get()?.title).toBe("Mine");
  expect(await titles()).toEqual(["Mine"]);
});

it("keeps the name that its user gave a window also when the application does not live to close it", async () => {
  const { main, window, opened } = application;
  await open("a");
  await window.inject(nameSubWindowInjectionToken)({ kind: "pods:logs", id: "a" }, "Mine");

  // As after a crash: nobody was told that the window has gone.
  runInAction(() => main.inject(openSubWindowsInjectable).clear());
  await open("a");

  // The title is among the options the window was created with, so the name had to be stored when
  // it was given, not when the window closed.
  expect(opened[1]?.options.title).toBe("Mine");
});

it("reaches a window that continues another by the name of the first", async () => {
  const { main, window, opened } = application;
  const uses: unknown[] = [];
  main.register(
    getMessageChannelListenerInjectable({
      id: "test",
      channel: subWindowOpeningUseChannel,
      // Notes each report of an opening coming into use or going out of it, by the opening's id.
      getHandler:
        () =>
        ({ opening, inUse }) =>
          uses.push([opening.id, inUse]),
    }),
  );
  const isOpen = window.inject(logs.isSubWindowOpen);
  // Tells that a window carries on the opening of "a", even though it is opened with an id of its
  // own.
  const continuing = { continuesOpeningOf: { kind: "pods:logs", id: "a" } };

  await open("a");
  await open("b", continuing);
  // When one is in trouble, the other is not.
  expect(opened[0]?.id).not.toBe(opened[1]?.id);
  // The first window goes, but "a" still counts as open because the second one continues it.
  await opened[0]?.close();
  expect(await isOpen("a")).toBe(true);

  // Asking for "a" now finds the second window. `opened` also keeps closed windows, so a length of
  // 2 means that no third was made.
  await open("a");
  expect(opened).toHaveLength(2);
  const [first, second] = opened.map((each) => each.page());
  // The second window takes itself for "a", and hence stores under the same key segments as the
  // first did.
  expect(await second?.inject(subWindowOpeningInjectionToken)).toEqual({
    kindId: "pods:logs",
    id: "a",
  });
  expect(await second?.inject(subWindowStorageKeySegmentsInjectionToken)).toEqual(
    await first?.inject(subWindowStorageKeySegmentsInjectionToken),
  );

  await window.inject(logs.closeSubWindow)("a");
  expect(await isOpen("a")).toBe(false);
  // Each report names "a", never "b". Out of use comes once and last, since closing the first
  // window alone didn't free the opening.
  expect(uses).toEqual([
    ["a", true],
    ["a", true],
    ["a", false],
  ]);
});

it("lets any window close any other", async () => {
  const { window, opened } = application;
  await Promise.all([open("a"), open("b")]);
  const [listed] = await window.inject(subWindowsInjectionToken)();

  // The page of "b" closes "a", which it neither opened nor is.
  await opened[1]?.page().inject(closeAnySubWindowInjectionToken)(listed?.id ?? "");

  expect(await titles()).toEqual(["Logs of b"]);
  expect(window.inject(logs.isSubWindowOpenReactive, "a").get()).toBe(false);
  expect(window.inject(logs.isSubWindowOpenReactive, "b").get()).toBe(true);
});

// A key is a JSON array of two strings. Numbers, a missing id and text that isn't JSON give
// undefined instead of throwing.
it.each([
  ['["logs","a"]', { kindId: "logs", id: "a" }],
  ["[1,2]", undefined],
  ['["logs"]', undefined],
  ["logs", undefined],
])("reads the key %s", (key, ref) => {
  expect(parseSubWindowKey(key)).toEqual(ref);
});

// An empty id is still an id, while an absent one makes the page no sub-window's.
it("takes a page for a sub-window's only by its kind and id together", () => {
  expect(parseSubWindowSearchParams("?kind=logs")).toBeUndefined();
  expect(parseSubWindowSearchParams("?kind=logs&id=")).toEqual({ kindId: "logs", id: "" });
});

// "pods:logs" is what the kind "logs" becomes under the feature "pods", so a colon in the name
// itself would blur the two parts.
it("keeps the colon for the scopes of kinds", () => {
  expect(() => getSubWindowKind()("pods:logs")).toThrow(
    'Tried to create sub-window kind "pods:logs", but ":" is reserved for scoping the kind to its registration.',
  );
});
