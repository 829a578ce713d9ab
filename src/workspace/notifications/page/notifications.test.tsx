/*
 * Tests notifications on two levels. The first three tests drive the bare store with fake timers
 * that run only when a test calls them. The others start the application and look at rendered
 * cards, where stacking, visibility and height matter.
 */
import { observable, runInAction } from "mobx";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { provide } from "#core/container/injectable.ts";
import {
  clusterOfNotificationInjectionToken,
  dismissNotificationInjectionToken,
  listShownNotificationsInjectionToken,
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import { notificationsFeature } from "./feature.ts";
import { notificationsStylesheet } from "./notifications.tsx";
import { createShownOrder } from "./shown-order.ts";
import { NotificationsStore } from "./store.ts";

const createStore = () => {
  // Maps each pending callback to its delay, so a test can read the delays and fire a callback by
  // hand. Cancelling removes the entry.
  const timers = new Map<() => void, number>();
  const store = new NotificationsStore({
    shownOrder: createShownOrder(),
    setControlledTimeout: (callback, milliseconds) => {
      timers.set(callback, milliseconds);

      return () => timers.delete(callback);
    },
  });

  return { store, timers, messages: () => store.notifications.map(({ message }) => message) };
};

describe("notifications", () => {
  it("replace the one with their id, without telling who had shown it", () => {
    const { store, messages } = createStore();
    const onClose = vi.fn();
    store.add({ id: "sync", message: "syncing", status: "info", onClose });
    store.add({ message: "other", status: "info" });
    store.add({ id: "sync", message: "failed", status: "error" });

    // The replacement moves to the end instead of taking the old position.
    expect(messages()).toEqual(["other", "failed"]);
    // Being replaced doesn't count as being closed.
    expect(onClose).not.toHaveBeenCalled();
  });

  it("stay while the user is at one of their status, and then for their whole time", () => {
    const { store, timers } = createStore();
    store.hover("ok");
    store.add({ message: "saved", status: "ok", timeout: 5_000 });
    // The pointer is already at this status when the notification comes, so no timer starts.
    expect(timers.size).toBe(0);

    store.focus("ok");
    store.unhover("ok");
    // Focus alone still holds the notification after the pointer has left.
    expect(timers.size).toBe(0);

    store.blur("ok");
    // With both gone, the timer starts with the full 5,000 milliseconds, not with a remainder.
    expect([...timers.values()]).toEqual([5_000]);
    [...timers.keys()][0]?.();
    expect(store.notifications).toHaveLength(0);
  });

  it("leave with the extension that has shown them, and with its parts", () => {
    const { store, messages } = createStore();
    store.add({ message: "of x", status: "info" }, "x");
    store.add({ message: "of x:y", status: "info" }, "x:y");
    store.add({ message: "of xy", status: "info" }, "xy");
    store.dismissShownFrom("x");

    // "x:y" counts as a part of "x" because of the colon, while "xy" merely begins with the same
    // letter.
    expect(messages()).toEqual(["of xy"]);
  });

  it("pile up, open on demand, and go all at once", async () => {
    const { di, discover, startApplication, getRendered } = getApplicationFakeForBusinessFeature({
      feature: notificationsFeature,
    });
    await startApplication();
    const onClose = vi.fn();
    const showError = di.inject(showErrorNotificationInjectionToken);
    // Collapsed cards stay in the document but are hidden, so they have to be filtered by
    // visibility.
    const getVisible = () =>
      discover
        .queryAllElements("notification")
        .discovered.filter((card) => card.checkVisibility())
        .map((card) => card.querySelector(".message")?.textContent);

    await act(() => {
      di.inject(showInfoNotificationInjectionToken)("hello", { id: "hello" });

      for (const pod of ["a", "b", "c", "d"]) {
        showError(new Error(`${pod} failed`), { onClose });
      }
    });
    // The four errors collapse to the newest, while the info has a stack of its own.
    expect(getVisible()).toEqual(["d failed", "hello"]);

    await act(() => getRendered()?.getByText("Show all").click());
    expect(getVisible()).toEqual(["d failed", "c failed", "b failed", "a failed", "hello"]);

    await act(() => getRendered()?.getByText("Clear all").click());
    // Each of the four errors is told that it was closed, including those that had been hidden.
    expect(onClose).toHaveBeenCalledTimes(4);
    // "Clear all" belongs to the error stack, so the info stays.
    expect(di.inject(listShownNotificationsInjectionToken)()).toMatchObject([{ id: "hello" }]);
    expect(di.inject(dismissNotificationInjectionToken)("hello")).toBe(true);
    expect(di.inject(dismissNotificationInjectionToken)("hello")).toBe(false);
  });

  it("say which cluster they are about, and leave room while the user is at another one", async () => {
    const { di, discover, startApplication } = getApplicationFakeForBusinessFeature({
      feature: notificationsFeature,
    });
    // Observable, so that the card renders again when another cluster comes to the front.
    const inFront = observable.box("prod");
    di.register(
      provide(clusterOfNotificationInjectionToken, () => (clusterId) => ({
        name: clusterId,
        isElsewhere: inFront.get() !== clusterId,
      })),
    );
    // The heights compared below come from the real styles, so the sheet has to be adopted before
    // anything renders.
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(di.inject(notificationsStylesheet).css);
    document.adoptedStyleSheets = [sheet];
    onTestFinished(() => {
      document.adoptedStyleSheets = [];
    });
    await startApplication();
    await act(() =>
      di.inject(showErrorNotificationInjectionToken)("Failed to scale web:\nforbidden\nby all", {
        clusterId: "prod",
      }),
    );
    // The same element is kept throughout, which also shows that the card is changed and not
    // replaced.
    const [card] = discover.queryAllElements("notification").discovered;
    expect(card?.textContent).toContain("Cluster prod");
    const height = card?.clientHeight ?? 0;

    await act(() => runInAction(() => inFront.set("test")));
    // The message has three lines and a cluster line above them, and is cut to a single line.
    expect(card?.clientHeight).toBeLessThan(height / 2);
    expect(card?.checkVisibility()).toBe(true);

    await act(() => card?.querySelector("button")?.focus());
    // Focus inside the card brings back its full height.
    expect(card?.clientHeight).toBe(height);
  });
});
