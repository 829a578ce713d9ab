/*
 * Checks that a kind whose windows show places reaches the application's own window by the id
 * given at opening, and that opening fails recognisably where nothing can open places. In the
 * first test one observable box joins the fakes: opening fills it, and focusing and the reactive
 * check read it.
 */
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import {
  hasSubWindowReactiveInjectionToken,
  raiseSubWindowInjectionToken,
  type SubWindow,
} from "#shell/sub-windows/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { getSubWindowKind } from "../contracts.ts";
import {
  getPlaceSubWindowKindInjectableBunch,
  isPlaceSubWindowUnavailableError,
  openPlaceInSubWindowInjectionToken,
  type Place,
  subWindowShowingPlaceInjectionToken,
} from "./contracts.ts";

const pods = getPlaceSubWindowKindInjectableBunch({ kind: getSubWindowKind<Place>()("pods") });
const place: Place = { kind: "pods", params: {} };

it("reaches the application's window that shows a place by the name it was opened under", async () => {
  const di = createContainer("test");
  // With `deep: false` the box holds the very object that is set, not an observable copy of it.
  const showing = observable.box<SubWindow | undefined>(undefined, { deep: false });
  const raise = vi.fn(async () => {});
  const open = vi.fn(async () => runInAction(() => showing.set({ kind: "place", id: "1" })));
  di.register(pods);
  substitute(di, openPlaceInSubWindowInjectionToken, open);
  substitute(di, subWindowShowingPlaceInjectionToken, async () => showing as never);
  substitute(di, raiseSubWindowInjectionToken, raise);
  substitute(di, hasSubWindowReactiveInjectionToken, observable.box(true) as never);

  await di.inject(pods.focusSubWindow)("a");
  expect(raise).not.toHaveBeenCalled();
  // The fake answers true for whatever window it is asked about, so false here can only mean that
  // no window has been found for "a".
  expect(di.inject(pods.isSubWindowOpenReactive, "a").get()).toBe(false);

  await di.inject(pods.openSubWindow)({ id: "a", params: place });
  await di.inject(pods.focusSubWindow)("a");
  // The options are empty because `id` and `params` are split off before the rest is passed on.
  expect(open).toHaveBeenCalledWith({ kind: "pods", id: "a" }, place, {});
  expect(raise).toHaveBeenCalledWith({ kind: "place", id: "1" });
  expect(di.inject(pods.isSubWindowOpenReactive, "a").get()).toBe(true);
});

it("tells where places can't be opened in windows", async () => {
  const di = createContainer("test");
  di.register(pods);

  // The missing opener shows as a rejection, not as a throw at the call, because the service is
  // async.
  const opening = di.inject(pods.openSubWindow)({ id: "a", params: place });

  expect(isPlaceSubWindowUnavailableError(await opening.catch((error) => error))).toBe(true);
});
