/*
 * Groups the Flux kinds and follows their objects in a cluster. The lists of source and image
 * kinds are exported for use on their own, and they also flow into the complete list behind
 * `fluxObjectsInjectable`. Both injectables are keyed by the cluster id, so clusters do not share
 * what they follow. Reports are followed apart from the rest, which keeps them out of the objects
 * that the health status counts.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { helmReleasesKindBunch, kustomizationsKindBunch } from "#kube/kinds/flux/deployers.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import { fluxReportsKindBunch } from "#kube/kinds/flux/flux-report.ts";
import {
  imagePoliciesKindBunch,
  imageRepositoriesKindBunch,
  imageUpdateAutomationsKindBunch,
} from "#kube/kinds/flux/images.ts";
import {
  alertsKindBunch,
  providersKindBunch,
  receiversKindBunch,
} from "#kube/kinds/flux/notifications.ts";
import {
  bucketsKindBunch,
  externalArtifactsKindBunch,
  gitRepositoriesKindBunch,
  helmRepositoriesKindBunch,
  ociRepositoriesKindBunch,
} from "#kube/kinds/flux/sources.ts";
import { followKinds } from "../followed-kinds.ts";

type FluxKind = DeclaredKind<FluxObject>;

/**
 * A bare cast that brings kinds with different item classes under one type. Nothing is checked at
 * runtime, and the compiler will not object to a kind that is not of Flux.
 */
const asFluxKind = (kind: unknown) => kind as FluxKind;

export const fluxSourceKinds = [
  gitRepositoriesKindBunch,
  ociRepositoriesKindBunch,
  helmRepositoriesKindBunch,
  bucketsKindBunch,
  externalArtifactsKindBunch,
].map(asFluxKind);

export const fluxImageKinds = [
  imageRepositoriesKindBunch,
  imagePoliciesKindBunch,
  imageUpdateAutomationsKindBunch,
].map(asFluxKind);

const fluxKinds = [
  ...[kustomizationsKindBunch, helmReleasesKindBunch].map(asFluxKind),
  ...fluxSourceKinds,
  ...fluxImageKinds,
  ...[alertsKindBunch, providersKindBunch, receiversKindBunch].map(asFluxKind),
];

/** All that Flux brings about in a cluster. */
export const fluxObjectsInjectable = getInjectable({
  id: "flux-objects",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => followKinds(di, clusterId, fluxKinds),
});

/** The reports about Flux itself, where there is somebody who writes them. */
export const fluxReportsInjectable = getInjectable({
  id: "flux-reports",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => followKinds(di, clusterId, [fluxReportsKindBunch]),
});
