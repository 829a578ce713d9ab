import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { cast } from "#testing/cast.ts";
import { substitute } from "#testing/overrides.ts";
import { tellOfContributionFailureInjectable } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { type KubeObjectMenuItemFactory, kubeObjectMenuItemInjectionToken } from "../contracts.ts";
import { kubeObjectMenuItemsInjectable } from "./items.tsx";

it("leaves the menu of an object to the others when somebody fails, and tells of it once", () => {
  const di = createContainer("window");
  const tell = vi.fn();
  registerMobX(di);
  di.register(kubeObjectMenuItemsInjectable, tellOfContributionFailureInjectable);
  substitute(di, tellOfContributionFailureInjectable, tell);
  substitute(di, apiManagerInjectionToken, Promise.withResolvers<never>().promise);
  const factories: Readonly<Record<string, KubeObjectMenuItemFactory>> = {
    edit: () => cast({ id: "edit" }),
    broken: () => {
      throw new Error("No such field");
    },
  };

  for (const [id, factory] of Object.entries(factories)) {
    di.register(
      getInjectable({
        id,
        injectionToken: kubeObjectMenuItemInjectionToken,
        instantiate: () => factory,
      }),
    );
  }

  const getItems = di.inject(kubeObjectMenuItemsInjectable, { clusterId: "a", itemFor: "list" });
  const pod = new Pod(cast({ kind: "Pod", apiVersion: "v1", metadata: { name: "web" } }));

  for (const items of [getItems(pod).get(), getItems(pod).get()]) {
    expect(items.map(({ item }) => item.id)).toEqual(["edit"]);
  }

  expect(tell).toHaveBeenCalledOnce();
});
