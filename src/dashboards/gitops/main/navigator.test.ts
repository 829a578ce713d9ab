/*
 * Checks which entries stand directly under a navigator group, given the resources a cluster
 * serves. Each case registers both navigator modules in a fresh container, with the served and the
 * permitted resources replaced by plain sets, then reads the children of the one group it names.
 */
import { observable } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerInjectablesFromModules } from "#core/container/features/feature.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import {
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { childOfGroupWatcherInjectionToken } from "#kube/clusters/entities/contracts.ts";
import type { ContributedEntity } from "#kube/entities/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import * as argoNavigator from "./argo-navigator.ts";
import * as fluxNavigator from "./flux-navigator.ts";

it.each([
  ["argocd", ["argoproj.io/rollouts"], ["Dashboard", "Rollouts"]],
  ["argocd", ["argoproj.io/appprojects"], ["Dashboard", "Projects", "Settings"]],
  ["argo-settings", ["argoproj.io/appprojects"], ["Repositories", "Clusters"]],
  ["argo-rollouts", ["argoproj.io/rollouts"], ["Rollouts"]],
  ["flux", ["source.toolkit.fluxcd.io/externalartifacts"], ["Dashboard", "Sources"]],
  [
    "flux-sources",
    ["source.toolkit.fluxcd.io/buckets", "source.toolkit.fluxcd.io/ocirepositories"],
    ["OCI Repositories", "Buckets"],
  ],
])("shows in %s of a cluster that serves %j, whoever may see it: %j", (groupId, served, names) => {
  const di = createContainer("main");
  // Served resources are known by their API path, so "argoproj.io/rollouts" becomes
  // "/apis/argoproj.io/rollouts".
  const known = observable.set(served.map((path) => `/apis/${path}`));
  substitute(di, clusterKnownResourcesInjectionToken, known);
  // Stays empty on purpose: the entries must show even if no resource is listed as one to show.
  substitute(di, clusterResourcesToShowInjectionToken, observable.set<string>());
  registerInjectablesFromModules(di, [argoNavigator, fluxNavigator]);

  const entities = di
    .injectMany(childOfGroupWatcherInjectionToken.for(groupId), "some-cluster")
    .flatMap((children) => (children as Reactive<readonly ContributedEntity[]>).get());

  // Both sides are sorted, so the order of entries isn't checked, but a missing, extra or doubled
  // one fails.
  expect(entities.map(({ metadata }) => metadata.name).toSorted()).toEqual(names.toSorted());
});
