/*
 * Checks the menu items computed for an object against a container that holds contributions made
 * up on the spot. Each test starts its own menu, adds factories by id and compares the ids that
 * come out. Failures go to a spy instead of the real teller, and the stores never arrive, so the
 * items are those of the pod that is passed in.
 */
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { cast } from "#testing/cast.ts";
import { substitute } from "#testing/overrides.ts";
import { tellOfContributionFailureInjectable } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  type KubeObjectMenuItemFactory,
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "../contracts.ts";
import { kubeObjectMenuItemsInjectable } from "./items.tsx";

const pod = new Pod(cast({ kind: "Pod", apiVersion: "v1", metadata: { name: "web" } }));

const startMenu = (tell = vi.fn()) => {
  const di = createContainer("window");
  registerMobX(di);
  di.register(kubeObjectMenuItemsInjectable, tellOfContributionFailureInjectable);
  substitute(di, tellOfContributionFailureInjectable, tell);
  // A promise that never settles keeps the API manager absent, so the lookup in the store gives
  // nothing and the given pod is used.
  substitute(di, apiManagerInjectionToken, Promise.withResolvers<never>().promise);

  return {
    getItems: di.inject(kubeObjectMenuItemsInjectable, { clusterId: "a", itemFor: "list" }),
    add: (id: string, factory: KubeObjectMenuItemFactory) =>
      di.register(
        getInjectable({
          id,
          injectionToken: kubeObjectMenuItemInjectionToken,
          lifecycle: kubeObjectMenuItemLifecycle,
          instantiate: () => factory,
        }),
      ),
  };
};

const getIds = (items: ReturnType<ReturnType<typeof startMenu>["getItems"]>) =>
  items.get().map(({ item }) => item.id);

it("leaves the menu of an object to the others when somebody fails, and tells of it once", () => {
  const tell = vi.fn();
  const { getItems, add } = startMenu(tell);
  add("edit", () => cast({ id: "edit" }));
  add("broken", () => {
    throw new Error("No such field");
  });

  expect(getIds(getItems(pod))).toEqual(["edit"]);
  // The second call makes a new computed, so the broken factory throws again. The set of failed
  // ids outlives both calls, which is why the spy still counts one.
  expect(getIds(getItems(pod))).toEqual(["edit"]);
  expect(tell).toHaveBeenCalledOnce();
});

it("keeps an open menu as it is while a feature joins that adds to it", () => {
  const { getItems, add } = startMenu();
  add("delete", () => cast({ id: "delete" }));
  // Has to be taken before "ask" is added, since what counts as later is settled in this call and
  // not when the items are read.
  const openMenu = getItems(pod, { withLaterOnes: false });
  const toolbar = getItems(pod);

  // With -1 it sorts before "delete", which has no order number, so the toolbar shows that a
  // newcomer is put in order and not just appended.
  add("ask", () => cast({ id: "ask", orderNumber: -1 }));
  expect(getIds(openMenu)).toEqual(["delete"]);
  expect(getIds(toolbar)).toEqual(["ask", "delete"]);
});
