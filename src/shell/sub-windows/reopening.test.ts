/*
 * Runs the application from the fixture with one kind of sub-window and checks how closed windows
 * are described and opened again, and how window records follow what is open. Each test calls
 * `start`, which declares the kind with the reopening rules under test. The tests then act through
 * the `window` container, and look at `opened`, which lists the windows in the order they were
 * opened, for what really came up.
 */
import { autorun, observable, runInAction } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { substitute } from "#testing/overrides.ts";
import { startApplication } from "./application.fixture.ts";
import { nameSubWindowInjectionToken, type SubWindow } from "./contracts.ts";
import { getSubWindowKind } from "./kinds/contracts.ts";
import { getSubWindowKindInjectableBunch } from "./kinds/declaring/contracts.ts";
import { subWindowShowingPlaceInjectionToken } from "./kinds/places/contracts.ts";
import type { Reopening } from "./kinds/reopening.ts";
import {
  canReopenWindowInjectionToken,
  describeClosedWindowInjectionToken,
  reopenWindowInjectionToken,
  setWindowBoundsInjectionToken,
  type WindowReopening,
  windowRecordOfInjectionToken,
  windowRecordsInjectionToken,
  windowRecordsReactiveInjectionToken,
} from "./layouts/contracts.ts";

type Params = { readonly pod: string };

/**
 * Without an argument the kind declares no version, and what was kept under version 0 still opens,
 * which later tests rely on.
 */
const start = async (reopening: Reopening<Params, Params, readonly [], readonly []> = {}) => {
  const logs = getSubWindowKindInjectableBunch({
    kind: getSubWindowKind<Params>()("logs"),
    Component: () => null,
    configuration: {
      title: ({ pod }) => `Logs of ${pod}`,
      defaultWidth: 600,
      defaultHeight: 400,
      minWidth: 200,
      minHeight: 100,
    },
    reopening,
  });
  // The feature's id becomes the scope of the kind, so "logs" is known as "pods:logs" from here
  // on.
  const application = await startApplication(
    getFeature({ id: "pods", register: (di) => di.register(logs) }),
  );

  return { ...application, logs };
};

const a = { kind: "pods:logs", id: "a" };

/** As kept by a version of the kind. */
const getReopening = (version: number): WindowReopening => ({
  kindId: "pods:logs",
  title: "Old logs",
  opening: { kindId: "pods:logs", id: "a" },
  kept: { version, described: { pod: "a" } },
});

it("opens a closed window again, by its name and where it was", async () => {
  const { window, opened, logs } = await start();
  const describeClosed = window.inject(describeClosedWindowInjectionToken);
  await window.inject(logs.openSubWindow)({ id: "a", params: { pod: "a" } });
  await window.inject(nameSubWindowInjectionToken)(a, "Mine");
  // An open window has no description as a closed one, even though it already has a name.
  expect(await describeClosed(a)).toBeUndefined();
  await opened[0]?.close();

  const reopening = await describeClosed(a);
  // The description has to survive a round trip through JSON unchanged, so it may hold plain data
  // only.
  expect(JSON.parse(JSON.stringify(reopening))).toEqual(reopening);
  const again = await window.inject(reopenWindowInjectionToken)(reopening as WindowReopening);

  // The window comes back under a new id, yet with the same placeId, which ties it to where it
  // was.
  expect(again).not.toEqual(a);
  expect(opened[1]?.options.placeId).toBe(opened[0]?.options.placeId);
  await vi.waitFor(() => expect(opened[1]?.layout.get()?.title).toBe("Mine"));
  expect(await window.inject(logs.isSubWindowOpen)("a")).toBe(true);
  // Once opened again, the closed window can't be described a second time.
  expect(await describeClosed(a)).toBeUndefined();
});

it("forgets a window that was closed half a year ago", async () => {
  const { window, opened, logs } = await start();
  const openAndClose = async (id: string) => {
    await window.inject(logs.openSubWindow)({ id, params: { pod: id } });
    await opened.at(-1)?.close();
  };
  const describeA = () => window.inject(describeClosedWindowInjectionToken)(a);
  await openAndClose("a");
  // What is kept of a closed window may be there only some time after close() resolves, hence the
  // polling.
  await vi.waitFor(async () => expect(await describeA()).toBeDefined());

  // 181 days lie just beyond half a year. The clock is also restored when the test fails, so that
  // no later test runs in the future.
  const clock = vi.spyOn(Date, "now").mockReturnValue(Date.now() + 181 * 24 * 3_600_000);
  onTestFinished(() => clock.mockRestore());
  expect(await describeA()).toBeUndefined();

  // It is not even kept any more.
  await openAndClose("b");
  // With the true time back, age alone no longer hides the window. That it stays undefined shows
  // that it was dropped while "b" was opened and closed.
  clock.mockRestore();
  await vi.waitFor(async () => expect(await describeA()).toBeUndefined());
});

it("gives a window that is opened again as soon as it is listed", async () => {
  const { window, opened, loading } = await start();
  const shown = Promise.withResolvers<void>();
  // Holds the page's loading back until `shown` resolves, so the window is listed but not yet
  // visible while the test looks at it.
  loading.mayEnd = shown.promise;
  const bounds = { x: 10, y: 20, width: 300, height: 200 };

  const again = await window.inject(reopenWindowInjectionToken)(getReopening(0), { bounds });

  expect(opened[0]?.isVisible.get()).toBe(false);
  const record = await window.inject(windowRecordOfInjectionToken)(again ?? a);
  expect(record?.bounds.get()).toEqual(bounds);
  shown.resolve();
});

it("minimises a window before it gives it", async () => {
  const { window, opened } = await start();

  await window.inject(reopenWindowInjectionToken)(getReopening(0), { state: "minimized" });

  // Read without waiting: the state has to be set by the time reopening resolves.
  expect(opened[0]?.layout.get()?.state).toBe("minimized");
});

/**
 * Leaves a mark in the title, which tells whether the upgrade ran.
 */
const upgrade = (described: unknown) => ({ pod: `${(described as Params).pod} upgraded` });

// Kept version 2 fits kind version 2 and opens as it is. Version 1 needs an upgrade: with one the
// title becomes "Logs of a upgraded", without one nothing opens. Version 3 is newer than the kind,
// and an upgrade doesn't help there.
it.each([
  { kept: 2, kind: { version: 2 }, title: "Logs of a" },
  { kept: 1, kind: { version: 2, upgrade }, title: "Logs of a upgraded" },
  { kept: 1, kind: { version: 2 }, title: undefined },
  { kept: 3, kind: { version: 2, upgrade }, title: undefined },
])("opens from version $kept by $kind: $title", async ({ kept, kind, title }) => {
  const { window, opened } = await start(kind);
  const reopen = window.inject(reopenWindowInjectionToken);
  const reopening = getReopening(kept);

  // The question whether a window can be reopened must get the same answer that reopening gives.
  // When refused, `opened` stays empty and so its first title is undefined.
  expect(await window.inject(canReopenWindowInjectionToken)(reopening)).toBe(title !== undefined);
  expect((await reopen(reopening)) !== undefined).toBe(title !== undefined);
  expect(opened[0]?.options.title).toBe(title);

  // With this option even a refused reopening brings up a window, which carries the title that was
  // kept, "Old logs".
  await reopen(reopening, { tellWhenOutOfDate: true });
  expect(opened.at(-1)?.options.title).toBe(title ?? "Old logs");
});

it("shows every window all windows, and arranges them", async () => {
  const { window, opened, logs } = await start();
  const records = window.inject(windowRecordsReactiveInjectionToken);
  const seen: unknown[] = [];
  // Reading displayId inside the autorun makes it run again when a window moves to another
  // display, not only when one comes or goes.
  onTestFinished(
    autorun(() =>
      seen.push(records.get().map(({ window: id, displayId }) => [id, displayId.get()])),
    ),
  );
  await window.inject(logs.openSubWindow)({ id: "a", params: { pod: "a" } });
  const [application, subWindow] = await window.inject(windowRecordsInjectionToken)();

  // Only x is given. The y, width and height stay as they were, and at 1700 the window counts as
  // being on display 2.
  await window.inject(setWindowBoundsInjectionToken)([{ window: a, bounds: { x: 1700 } }]);

  // The application window comes first in the list and has no description to be reopened from.
  expect(await application?.describeReopening()).toBeUndefined();
  expect(subWindow?.bounds.get()).toEqual({ x: 1700, y: 0, width: 600, height: 400 });
  expect(seen.at(-1)).toEqual([
    ["application-window", 1],
    [a, 2],
  ]);
  await opened[0]?.close();
  expect(seen.at(-1)).toEqual([["application-window", 1]]);
});

it("gives the window that shows a place also to who asks while that opens", async () => {
  const { window, logs } = await start();
  // A shallow box holds the very object it is given, where a deep one would turn it into an
  // observable copy.
  const showing = observable.box<SubWindow | undefined>(undefined, { deep: false });
  substitute(window, subWindowShowingPlaceInjectionToken, async () => showing as never);

  // Not awaited yet: at this point neither the place is shown nor the window open. The record
  // resolves once the box names "a" and that window is listed.
  const record = window.inject(windowRecordOfInjectionToken)({ kind: "places", id: "pods" });
  await window.inject(logs.openSubWindow)({ id: "a", params: { pod: "a" } });
  runInAction(() => showing.set(a));

  expect((await record)?.window).toEqual(a);
});
