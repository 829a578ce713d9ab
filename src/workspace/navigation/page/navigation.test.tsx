/*
 * Runs the navigation and history features together in a bare container, with one fake kind of
 * place whose steps the tests control. What was navigated to gathers in a shared list, while a
 * replaceable precondition and an observable box decide whether a place can be entered or reached.
 * Each test goes to places and then compares that list with the history.
 */
import { observable, runInAction } from "mobx";
import { beforeEach, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import { thisWindowIdInjectionToken } from "#shell/window-messaging/contracts.ts";
import {
  canGoBackInjectionToken,
  canGoForwardInjectionToken,
  goBackInjectionToken,
  goForwardInjectionToken,
  historyItemsInjectionToken,
} from "#workspace/navigation/history/contracts.ts";
import {
  getNavigationTargetInjectableBunch,
  getNavigationTargetKind,
  isNavigationSupersededError,
  type NavigationSupersededError,
  placeOf,
} from "../contracts.ts";
import { navigationFeature } from "./feature.ts";

const podsKind = getNavigationTargetKind<{ cluster: string; filter?: string | undefined }>()(
  "pods",
);

let di: Container;
let shown: string[];
/**
 * Tests replace this to delay or fail the precondition, which runs before anything is shown.
 */
let ready: (cluster: string) => Promise<void>;
const isReachable = observable.box(true);
const pods = getNavigationTargetInjectableBunch({
  kind: podsKind,
  preconditions: [
    {
      instantiate:
        () =>
        () =>
        ({ cluster }) =>
          ready(cluster),
    },
  ],
  navigate: {
    // Reached only after the precondition has passed, so an entry in the list means that the place
    // was really shown.
    instantiate:
      () =>
      () =>
      async ({ cluster }) =>
        shown.push(cluster),
  },
  isReachable: { instantiate: () => () => () => isReachable },
  describe: ({ cluster }) => `Pods of ${cluster}`,
});

// Resets the state that the tests share, as the box and the fake kind outlive a single test.
beforeEach(() => {
  shown = [];
  ready = async () => {};
  runInAction(() => isReachable.set(true));
  di = createContainer("test");
  registerMobX(di);
  registerFeature(di, navigationFeature);
  di.register(
    pods,
    getInjectable({
      id: "this-window",
      injectionToken: thisWindowIdInjectionToken,
      // Being the application window, it navigates by itself instead of asking another window.
      instantiate: () => "application-window" as const,
    }),
  );
});

const goTo = (cluster: string, filter?: string) => di.inject(pods.navigateTo)({ cluster, filter });
const getHistory = () =>
  di.inject(historyItemsInjectionToken).map(({ description }) => description);

it("records each place once, and returns to it", async () => {
  await goTo("a");
  await goTo("a");
  await goTo("b");
  await di.inject(goBackInjectionToken)("click");

  // The second visit to "a" is shown again but not recorded again, and going back shows "a" once
  // more, hence four entries against two in the history.
  expect(shown).toEqual(["a", "a", "b", "a"]);
  expect(getHistory()).toEqual(["Pods of a", "Pods of b"]);
  expect(di.inject(canGoBackInjectionToken).get()).toBe(false);

  await di.inject(goForwardInjectionToken)("click");
  await di.inject(goBackInjectionToken)("click");
  await goTo("c");
  // At "a" with "b" ahead, going to "c" drops "b" from the history.
  expect(getHistory()).toEqual(["Pods of a", "Pods of c"]);
});

it("lets only the latest navigation arrive", async () => {
  const slow = Promise.withResolvers<void>();
  ready = (cluster) => (cluster === "slow" ? slow.promise : Promise.resolve());
  // The error is caught at once, because the rejection comes while the test is still awaiting the
  // other navigation.
  const superseded = goTo("slow").catch((error: unknown) => error);
  await goTo("fast");
  // This settles although the slow precondition is still pending: a superseded navigation doesn't
  // wait for its running step.
  const error = (await superseded) as NavigationSupersededError;
  slow.resolve();

  expect(isNavigationSupersededError(error)).toBe(true);
  expect(error.message).toBe('Navigation "Pods of slow" was superseded by a later navigation.');
  expect(await error.supersededBy).toEqual<Place>(
    placeOf(podsKind, { cluster: "fast", filter: undefined }),
  );
  expect(shown).toEqual(["fast"]);
  expect(getHistory()).toEqual(["Pods of fast"]);
});

it("neither shows nor records what fails, and stays where it was when it can't go back", async () => {
  await goTo("a");
  await goTo("b");
  ready = () => Promise.reject(new Error("no such cluster"));

  await expect(goTo("c")).rejects.toThrow("no such cluster");
  // Going back runs the same failing precondition, yet doesn't reject here, and the position stays
  // at "b".
  await di.inject(goBackInjectionToken)("click");

  expect(shown).toEqual(["a", "b"]);
  expect(getHistory()).toEqual(["Pods of a", "Pods of b"]);
  expect(di.inject(canGoBackInjectionToken).get()).toBe(true);
});

it("passes over places that can't be reached, and whose kind is gone", async () => {
  await goTo("a");
  await goTo("b");
  const canGoBack = di.inject(canGoBackInjectionToken);

  runInAction(() => isReachable.set(false));
  expect(canGoBack.get()).toBe(false);
  runInAction(() => isReachable.set(true));
  expect(canGoBack.get()).toBe(true);

  // The history items remain, but without a target for their kind none of them is enabled.
  di.deregister(pods);
  expect([canGoBack.get(), di.inject(canGoForwardInjectionToken).get()]).toEqual([false, false]);
});
