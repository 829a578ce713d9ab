/*
 * Checks that a navigator group and its pages follow the set of paths that a cluster serves. An
 * observable set takes the place of the resources to show, and both the group and its pages are
 * read through the same token, keyed by the id of the group above them. The steps build on each
 * other, since paths are only added.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { clusterResourcesToShowInjectionToken } from "#kube/clusters/contracts.ts";
import { childOfGroupWatcherInjectionToken } from "#kube/clusters/entities/contracts.ts";
import type { ContributedEntity } from "#kube/entities/contracts.ts";
import { Gateway } from "#kube/kinds/gateway-api/gateway.ts";
import { TLSRoute } from "#kube/kinds/gateway-api/routes.ts";
import { substitute } from "#testing/overrides.ts";
import { getNavigatorGroupBunch } from "./navigator-group.ts";

it("shows a group and its pages only while the cluster serves what they are for", () => {
  const served = observable.set<string>();
  const di = createContainer("main");
  substitute(di, clusterResourcesToShowInjectionToken, served);
  di.register(
    getNavigatorGroupBunch({
      groupId: "gateway-api",
      name: "Gateway API",
      parentGroupId: "network",
      shownFor: ["/apis/gateway.networking.k8s.io/gateways"],
      kinds: [Gateway, TLSRoute],
    }),
  );
  const getNames = (groupId: string) =>
    (
      di.inject(childOfGroupWatcherInjectionToken.for(groupId), "some-cluster") as Reactive<
        readonly ContributedEntity[]
      >
    )
      .get()
      .map(({ metadata }) => metadata.name);
  const serve = (name: string) =>
    runInAction(() => served.add(`/apis/gateway.networking.k8s.io/${name}`));

  // TLS routes are among the kinds but not in shownFor, so serving them alone does not bring up
  // the group.
  serve("tlsroutes");
  expect(getNames("network")).toEqual([]);
  // This path is the one in shownFor. The group appears, and with it both lists, because the TLS
  // routes are still served.
  serve("gateways");
  expect(getNames("network")).toEqual(["Gateway API"]);
  expect(getNames("gateway-api")).toEqual(["Gateways", "TLS Routes"]);
});
